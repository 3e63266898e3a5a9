// Files, preferences and secrets. The program reads and writes them in memory; the browser's database follows. All pages
// of the application share it.
import { RollCall } from "./roll_call.ts";
import { soon } from "./soon.ts";
import { TemporaryFiles } from "./temporary_files.ts";

const DATABASE = "zelmora";
const SHELVES = ["files", "preferences", "secrets"] as const;
const STORES = [...SHELVES, "keys"] as const;
type Shelf = (typeof SHELVES)[number];
type Store = (typeof STORES)[number];
const WRITE_DELAY = 50;  // milliseconds: what belongs together is written together
const PATIENCE = 8000;   // milliseconds in which the database has to open
const SHORT_PATIENCE = 2000;  // and to write, to open again, or to tell what other pages have changed
const NEXT_TRY = 1000, LONGEST_BREAK = 60_000;  // after a failure; twice as long after each further one

interface Sealed { nonce: Uint8Array<ArrayBuffer>; content: ArrayBuffer }

function settled<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

async function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open(DATABASE, 1);
  request.onupgradeneeded = () => STORES.forEach((store) => request.result.createObjectStore(store));
  return settled(request);
}

async function readAll<T>(transaction: IDBTransaction, store: Store): Promise<Map<string, T>> {
  const all = transaction.objectStore(store);
  const [keys, values] = await Promise.all([settled(all.getAllKeys()), settled(all.getAll() as IDBRequest<T[]>)]);
  return new Map(keys.map((key, index) => [key as string, values[index]]));
}

// Seals secrets with a key that never leaves the browser: scripts can use it, but not read it.
class Seal {
  private constructor(private readonly key: CryptoKey) {}

  static async open(database: IDBDatabase): Promise<Seal> {
    const made = await crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, ["encrypt", "decrypt"]);
    const keys = database.transaction("keys", "readwrite").objectStore("keys");
    const kept = (await settled(keys.get("secrets"))) as CryptoKey | undefined;
    if (!kept) await settled(keys.put(made, "secrets"));  // in the same transaction, so two pages agree on one key
    return new Seal(kept ?? made);
  }

  async close(name: string, text: string): Promise<Sealed> {
    const nonce = crypto.getRandomValues(new Uint8Array(12));
    return { nonce, content: await crypto.subtle.encrypt(this.cipher(name, nonce), this.key, new TextEncoder().encode(text)) };
  }

  async open(name: string, sealed: Sealed): Promise<string> {
    return new TextDecoder().decode(await crypto.subtle.decrypt(this.cipher(name, sealed.nonce), this.key, sealed.content));
  }

  // A secret only opens under the name it was stored with.
  private cipher(name: string, iv: Uint8Array<ArrayBuffer>): AesGcmParams {
    return { name: "AES-GCM", iv, additionalData: new TextEncoder().encode(name) };
  }
}

interface Change { shelf: Shelf; name: string; value: unknown }  // no value: deleted

// What one call of the program changes belongs together: a copy, and the deletion of the one that it replaces.
interface Batch {
  changes: Map<string, Change>;  // by their ids
  isOnItsWay: boolean;
  isDoubtful: boolean;  // the database has refused it, or not taken it in time
}

// What the database held at one moment.
interface Content {
  files: Map<string, Uint8Array>;
  preferences: Map<string, string>;
  secrets: Map<string, string>;
  isNewerHere(id: string): boolean;  // it didn't have this page's latest change yet
}

const idOf = (shelf: Shelf, name: string) => `${shelf}/${name}`;

// Whole or not at all.
function writeAll(transaction: IDBTransaction, changes: Change[]): Promise<void> {
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve();
    transaction.onabort = () => reject(transaction.error);
    try {
      for (const { shelf, name, value } of changes) {
        const store = transaction.objectStore(shelf);
        if (value === undefined) store.delete(name);
        else store.put(value, name);  // throws where the browser has no memory for another copy
      }
      transaction.commit();
    } catch (error) {
      reject(error);
      transaction.abort();
    }
  });
}

function set<T>(map: Map<string, T>, name: string, value: T | undefined): void {
  if (value === undefined) map.delete(name);
  else map.set(name, value);
}

export class Storage {
  readonly preferences = new Map<string, string>();
  readonly secrets = new Map<string, string>();
  private readonly files = new Map<string, Uint8Array>();
  private readonly folders = [this.files, new TemporaryFiles()];

  readonly visit = [...crypto.getRandomValues(new Uint32Array(2))].map((part) => part.toString(36)).join("");
  private readonly rollCall = navigator.locks ? undefined : new RollCall(this.visit);
  private others?: Set<string>;  // visits in other pages, and the names that they have taken; none: nobody knows
  private looks = 0;             // at what other pages do
  private latestLook = 0;        // which has seen all
  private reading: Promise<unknown> = Promise.resolve();  // the latest for such a look
  private nextReading?: Promise<Content>;                 // which hasn't begun

  private database?: IDBDatabase;
  private connecting?: Promise<void>;
  private isRefused = true;               // it can't be opened, or not in time
  private seal?: Seal;
  private sealing = Promise.resolve();
  private free = Infinity;
  private readonly unwritten = new Set<Batch>();  // until the database has it
  private latest?: Batch;                 // what the program's present call has changed
  private writing: Promise<unknown> = Promise.resolve();  // the latest attempt, whatever becomes of it
  private failures = 0;                   // since one has succeeded
  private count = 0;                      // of all changes
  private readonly latestChanges = new Map<string, number>();  // by their ids
  private timer?: ReturnType<typeof setTimeout>;
  private nextTry?: ReturnType<typeof setTimeout>;

  // Where the browser refuses its database, or doesn't open it in time, everything lasts until the page closes, or
  // until the database can be opened after all.
  static async open(): Promise<Storage> {
    const storage = new Storage();
    storage.showThatItGoesOn();
    await Promise.race([storage.connect(), new Promise((resolve) => setTimeout(resolve, PATIENCE))]);
    return storage;
  }

  // Whether the files that are written outlive the page.
  get isRemembered(): boolean { return this.remembers(""); }

  // Whether those do whose names begin like this. What the database has stays there while it is opened again.
  remembers(start: string): boolean {
    const isAtRisk = ({ shelf, name }: Change) => shelf === "files" && name.startsWith(start);
    const isLosing = ({ changes, isDoubtful }: Batch) => isDoubtful && [...changes.values()].some(isAtRisk);
    return !this.isRefused && ![...this.unwritten].some(isLosing);
  }

  // Until all that has changed so far does so, or can't.
  async remember(): Promise<void> {
    this.flush();
    await Promise.race([this.writing, new Promise((resolve) => setTimeout(resolve, SHORT_PATIENCE))]);
  }

  // --- Files, in a folder that stays and in one for this visit ---

  readFile(folder: number, name: string): Uint8Array | undefined { return this.folders[folder].get(name); }

  writeFile(folder: number, name: string, content: Uint8Array<ArrayBuffer>): boolean {
    if (folder === 0 && !this.write("files", name, content, content.length)) return false;
    this.folders[folder].set(name, content);
    return true;
  }

  // A file, or a folder with all in it.
  deleteFile(folder: number, name: string): boolean {
    const names = this.folders[folder].has(name) ? [name] : this.listFiles(folder, name);
    for (const gone of names) {
      this.folders[folder].delete(gone);
      if (folder === 0) this.write("files", gone, undefined, 0);
    }
    return names.length > 0;
  }

  listFiles(folder: number, below: string): string[] {
    const start = below && !below.endsWith("/") ? below + "/" : below;
    return [...this.folders[folder].keys()].filter((name) => name.startsWith(start)).sort();
  }

  // --- Texts ---

  setPreference(key: string, value: string | undefined): boolean {
    if (!this.write("preferences", key, value, value?.length ?? 0)) return false;
    set(this.preferences, key, value);
    return true;
  }

  setSecret(key: string, value: string | undefined): boolean {
    set(this.secrets, key, value);
    this.noteChange(idOf("secrets", key));
    // One after the other, so that the last value wins. What can't be sealed isn't kept, nor is what it replaces.
    this.sealing = this.sealing.then(async () => {
      const sealed = value === undefined ? undefined : await this.seal?.close(key, value);
      this.latest = undefined;  // that call is over
      this.write("secrets", key, sealed, 0);
    });
    return true;
  }

  // --- Other pages ---

  get knowsOthers(): boolean { return this.others !== undefined; }

  // Nobody counts as gone until it is known: what a page has left may be taken over, or thrown away.
  isGoingOn(visit: string): boolean { return this.others?.has(visit) ?? true; }

  // Learns what other pages have changed and which of them go on, or else that nobody knows. Some browsers forget to
  // answer now and then.
  async refresh(patience = SHORT_PATIENCE): Promise<void> {
    const number = ++this.looks;
    const look = this.look(number).catch((error) => console.warn("Other pages' changes:", error));
    await Promise.race([look, new Promise((resolve) => setTimeout(resolve, patience))]);
    if (this.latestLook < number) this.others = undefined;
  }

  // Who has left before the files are read has changed nothing since. Who comes meanwhile may have files among them.
  private async look(number: number): Promise<void> {
    const before = await this.findOthers(), content = await this.readSoon(), after = await this.findOthers();
    if (number < this.latestLook) return;  // a later one was quicker
    this.latestLook = number;
    this.takeOver(content);
    this.others = new Set([...before, ...after]);
  }

  private async findOthers(): Promise<string[]> {
    if (this.rollCall) return this.rollCall.findOthers();
    const { held = [] } = await navigator.locks.query();
    const own = held.find(({ name }) => name === this.visit)?.clientId;
    return held.filter(({ clientId }) => clientId !== own).map(({ name }) => name!);
  }

  // People have come back to the page. Some browsers took its lock when they left; in others a second one just waits.
  goOn(): void {
    this.showThatItGoesOn();
    void this.refresh();
  }

  // Others see this lock until the page is gone, however it ends.
  private showThatItGoesOn(): void { void navigator.locks?.request(this.visit, () => new Promise(() => {})); }

  // Of two pages only the first gets it.
  takeName(name: string): void {
    void navigator.locks?.request(name, { ifAvailable: true }, (lock) => lock && new Promise(() => {}));
  }

  // --- The database ---

  private connect(): Promise<void> {
    if (this.connecting) return this.connecting;
    const doubt = () => { this.isRefused = true; };
    const patience = setTimeout(doubt, SHORT_PATIENCE);
    return this.connecting = this.load()
      .then(() => { this.isRefused = false; })
      .catch((error) => {
        console.warn("Nothing will be remembered:", error);
        doubt();
        this.tryAgain();
      })
      .finally(() => {
        clearTimeout(patience);
        this.connecting = undefined;
      });
  }

  private async load(): Promise<void> {
    const database = await openDatabase();
    // The user has deleted what this site keeps, or the browser has lost hold of it, maybe again and again.
    database.onversionchange = database.onclose = () => {
      this.leave(database);
      this.tryAgain();
    };
    // Some browsers don't encrypt without a secure connection, or store no keys in private windows.
    this.seal = await Seal.open(database).catch((error) => void console.warn("No sign-in will be remembered:", error));
    for (const { shelf, name } of this.changes) {  // they came before the seal
      if (shelf === "secrets") this.setSecret(name, this.secrets.get(name));
    }
    this.takeOver(await this.read(database).catch((error) => {
      database.close();
      throw error;
    }));
    this.others = undefined;  // they were looked up before
    this.database = database;
    void this.measureFreeSpace();
  }

  private leave(database: IDBDatabase): void {
    database.close();
    if (this.database === database) this.database = undefined;
  }

  // One after the other, since each takes the whole database into memory. Who asks meanwhile gets the next one.
  private readSoon(): Promise<Content> {
    const untilFree = () => Promise.race([this.reading, new Promise((resolve) => setTimeout(resolve, PATIENCE))]);
    return this.nextReading ??= untilFree().then(() => {
      this.nextReading = undefined;
      const reading = this.readAgain();
      this.reading = reading.catch(() => {});  // who has asked learns of it
      return reading;
    });
  }

  private async readAgain(): Promise<Content> {
    if (!this.database || !this.begin(this.database, "readonly")) await this.connect();
    if (!this.database) throw new Error("The browser doesn't open its database");
    return this.read(this.database);
  }

  private async read(database: IDBDatabase): Promise<Content> {
    const start = this.count;
    await this.sealing;
    const unwritten = new Set(this.changes.map(({ shelf, name }) => idOf(shelf, name)));
    const transaction = database.transaction(SHELVES);
    const [files, preferences, sealed] = await Promise.all([
      readAll<Uint8Array>(transaction, "files"),
      readAll<string>(transaction, "preferences"),
      readAll<Sealed>(transaction, "secrets"),
    ]);
    const isNewerHere = (id: string) => unwritten.has(id) || (this.latestChanges.get(id) ?? 0) > start;
    return { files, preferences, secrets: await this.unseal(sealed), isNewerHere };
  }

  private takeOver({ files, preferences, secrets, isNewerHere }: Content): void {
    const take = <T>(shelf: Shelf, known: Map<string, T>, stored: Map<string, T>) => {
      for (const name of new Set([...known.keys(), ...stored.keys()])) {
        if (!isNewerHere(idOf(shelf, name))) set(known, name, stored.get(name));
      }
    };
    take("files", this.files, files);
    take("preferences", this.preferences, preferences);
    take("secrets", this.secrets, secrets);
  }

  private async unseal(stored: Map<string, Sealed>): Promise<Map<string, string>> {
    const secrets = new Map<string, string>();
    for (const [name, sealed] of this.seal ? stored : []) {
      try {
        secrets.set(name, await this.seal!.open(name, sealed));
      } catch {
        console.warn("A secret cannot be opened any more:", name);
      }
    }
    return secrets;
  }

  private write(shelf: Shelf, name: string, value: unknown, size: number): boolean {
    if (size > this.free) {
      void this.measureFreeSpace();  // there may be more by the next try
      return false;
    }
    this.free -= size;
    this.noteChange(idOf(shelf, name));
    this.addToBatch({ shelf, name, value });
    if (document.hidden) soon(() => this.flush());
    else this.timer ??= setTimeout(() => this.flush(), WRITE_DELAY);
    return true;
  }

  private noteChange(id: string): void { this.latestChanges.set(id, ++this.count); }

  private get changes(): Change[] { return [...this.unwritten].flatMap(({ changes }) => [...changes.values()]); }

  // Whatever replaces a part of an earlier batch takes along the rest.
  private addToBatch(change: Change): void {
    const id = idOf(change.shelf, change.name);
    if (!this.latest) queueMicrotask(() => { this.latest = undefined; });
    const latest = this.latest ??= { changes: new Map(), isOnItsWay: false, isDoubtful: false };
    for (const earlier of this.unwritten) {
      if (earlier === latest || !earlier.changes.has(id)) continue;
      latest.changes = new Map([...earlier.changes, ...latest.changes]);
      latest.isDoubtful ||= earlier.isDoubtful;
      this.unwritten.delete(earlier);
    }
    latest.changes.set(id, change);
    this.unwritten.add(latest);
  }

  // All that has changed, in one transaction: the browser drops one that has to wait for another when the page is gone.
  // Only what is doubtful goes by itself, and keeps nothing else out.
  flush(): void {
    clearTimeout(this.timer);
    this.timer = this.latest = undefined;
    const { database } = this, waiting = [...this.unwritten].filter(({ isOnItsWay }) => !isOnItsWay);
    if (!database) return waiting.length ? this.flushOnceConnected() : void this.connect();
    const sound = waiting.filter(({ isDoubtful }) => !isDoubtful);
    const doubtful = waiting.filter(({ isDoubtful }) => isDoubtful);
    const attempts: Promise<void>[] = [];
    for (const batches of [sound, ...doubtful.map((batch) => [batch])]) {
      if (!batches.length) continue;
      const transaction = this.begin(database, "readwrite");
      if (!transaction) return this.flushOnceConnected();
      attempts.push(this.store(batches, transaction));
    }
    if (attempts.length) this.writing = Promise.all(attempts);
  }

  private flushOnceConnected(): void {
    this.writing = this.connect().then(() => {
      if (!this.database) return;
      this.flush();
      return this.writing;
    });
  }

  private async store(batches: Batch[], transaction: IDBTransaction): Promise<void> {
    const doubt = () => batches.forEach((batch) => { batch.isDoubtful = true; });
    const patience = setTimeout(doubt, SHORT_PATIENCE);
    for (const batch of batches) batch.isOnItsWay = true;
    try {
      await writeAll(transaction, batches.flatMap(({ changes }) => [...changes.values()]));
      for (const batch of batches) this.unwritten.delete(batch);
      this.failures = 0;
      void this.measureFreeSpace();
    } catch (error) {
      console.error("Writing to the browser's database:", error);
      for (const batch of batches) batch.isOnItsWay = false;
      doubt();
      if (batches.length === 1) return this.tryAgain();
      this.flush();  // now each by itself
      await this.writing;
    } finally {
      clearTimeout(patience);
    }
  }

  // With the next change, or else after a while.
  private tryAgain(): void {
    this.nextTry ??= setTimeout(() => {
      this.nextTry = undefined;
      this.flush();
    }, Math.min(NEXT_TRY * 2 ** this.failures++, LONGEST_BREAK));
  }

  // Some browsers close their database behind a page that was hidden for long, and don't say so.
  private begin(database: IDBDatabase, mode: IDBTransactionMode): IDBTransaction | undefined {
    try {
      return database.transaction(SHELVES, mode);
    } catch (error) {
      console.warn("The browser's database is opened again:", error);
      this.leave(database);
    }
  }

  private async measureFreeSpace(): Promise<void> {
    const { quota = Infinity, usage = 0 } = await navigator.storage?.estimate?.() ?? {};
    this.free = Math.max(0, quota - usage);  // deleting works on a full disk, too
  }
}
