// Files, preferences and secrets. The program reads and writes them in memory; the browser's database follows.

const DATABASE = "zelmora";
const STORES = ["files", "preferences", "secrets", "keys"] as const;
type Store = (typeof STORES)[number];
const WRITE_DELAY = 50;  // milliseconds: what belongs together is written together
const PATIENCE = 8000;   // milliseconds in which the database has to open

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

async function readAll<T>(database: IDBDatabase, store: Store): Promise<Map<string, T>> {
  const all = database.transaction(store).objectStore(store);
  const [keys, values] = await Promise.all([settled(all.getAllKeys()), settled(all.getAll() as IDBRequest<T[]>)]);
  return new Map(keys.map((key, index) => [key as string, values[index]]));
}

// Seals secrets with a key that never leaves the browser: scripts can use it, but not read it.
class Seal {
  private constructor(private readonly key: CryptoKey) {}

  // Nothing where the connection isn't secure: the browser then refuses to encrypt.
  static async open(database: IDBDatabase): Promise<Seal | undefined> {
    if (!crypto.subtle) return undefined;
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

export class Storage {
  preferences = new Map<string, string>();
  readonly secrets = new Map<string, string>();
  private readonly folders = [new Map<string, Uint8Array>(), new Map<string, Uint8Array>()];  // persistent, temporary
  private database?: IDBDatabase;
  private seal?: Seal;
  private sealing = Promise.resolve();
  private free = Infinity;
  // What the database doesn't have yet; nothing stands for a deleted entry.
  private unwritten = { files: new Map<string, unknown>(), preferences: new Map<string, unknown>(), secrets: new Map<string, unknown>() };
  private timer?: ReturnType<typeof setTimeout>;

  // Where the browser refuses its database, or never opens it, everything lasts until the page closes.
  static async open(): Promise<Storage> {
    const storage = new Storage();
    const loaded = storage.load().then(() => storage, (error) => {
      console.warn("Nothing will be remembered:", error);
      return storage;
    });
    const tooLate = new Promise<Storage>((resolve) => setTimeout(() => resolve(new Storage()), PATIENCE));
    return Promise.race([loaded, tooLate]);
  }

  private async load(): Promise<void> {
    const database = await openDatabase();
    database.onversionchange = () => database.close();
    this.folders[0] = await readAll<Uint8Array>(database, "files");
    this.preferences = await readAll<string>(database, "preferences");
    this.database = database;
    void this.measureFreeSpace();
    this.seal = await Seal.open(database);
    if (!this.seal) return;
    for (const [name, sealed] of await readAll<Sealed>(database, "secrets")) {
      try {
        this.secrets.set(name, await this.seal.open(name, sealed));
      } catch {
        console.warn("A secret cannot be opened any more:", name);
      }
    }
  }

  readFile(folder: number, name: string): Uint8Array | undefined { return this.folders[folder].get(name); }

  writeFile(folder: number, name: string, content: Uint8Array): boolean {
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

  setPreference(key: string, value: string | undefined): boolean {
    if (!this.write("preferences", key, value, value?.length ?? 0)) return false;
    if (value === undefined) this.preferences.delete(key);
    else this.preferences.set(key, value);
    return true;
  }

  setSecret(key: string, value: string | undefined): boolean {
    if (value === undefined) this.secrets.delete(key);
    else this.secrets.set(key, value);
    // One after the other, so that the last value wins.
    this.sealing = this.sealing.then(async () => {
      if (!this.seal) return;
      this.write("secrets", key, value === undefined ? undefined : await this.seal.close(key, value), 0);
      if (document.hidden) this.flush();
    });
    return true;
  }

  private write(store: keyof typeof this.unwritten, key: string, value: unknown, size: number): boolean {
    if (size > this.free) return false;
    this.free -= size;
    this.unwritten[store].set(key, value);
    this.timer ??= setTimeout(() => this.flush(), WRITE_DELAY);
    return true;
  }

  // All that has changed, in one transaction: whole or not at all.
  flush(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    if (!this.database) return;
    const transaction = this.database.transaction(["files", "preferences", "secrets"], "readwrite");
    for (const [name, changes] of Object.entries(this.unwritten)) {
      const store = transaction.objectStore(name);
      for (const [key, value] of changes) {
        if (value === undefined) store.delete(key);
        else store.put(value, key);
      }
      changes.clear();
    }
    transaction.commit();
    transaction.onabort = () => console.error("Writing to the browser's database:", transaction.error);
    transaction.oncomplete = () => void this.measureFreeSpace();
  }

  private async measureFreeSpace(): Promise<void> {
    const { quota = Infinity, usage = 0 } = await navigator.storage?.estimate?.() ?? {};
    this.free = quota - usage;
  }
}
