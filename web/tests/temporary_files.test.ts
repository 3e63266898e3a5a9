// The files of one visit, and which of them make room for others.
import assert from "node:assert/strict";
import { test } from "node:test";
import { TemporaryFiles } from "../src/services/temporary_files.ts";

test("when there is no room, what nobody has used for longest goes first", () => {
  const files = new TemporaryFiles(30);
  const picture = new Uint8Array(10);
  for (const name of ["a", "b", "c"]) files.set(name, picture);
  assert.equal(files.get("a"), picture);
  files.set("d", picture);
  assert.deepEqual([...files.keys()], ["c", "a", "d"]);
  assert.equal(files.get("b"), undefined);
});
