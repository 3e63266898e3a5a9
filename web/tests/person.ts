// What people do in the editor, for tests.
import type { Page } from "playwright-core";

export const OWNER = { email: "demo@zelmora.local", password: "zelmora-demo" };

export const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true });

// Not remembered: the next page of the same visitor begins with the sign-in, too.
export async function signIn(page: Page, who = OWNER): Promise<void> {
  await page.getByRole("textbox", { name: "E-mail", exact: true }).fill(who.email);
  await page.getByRole("textbox", { name: "Contraseña", exact: true }).fill(who.password);
  await page.getByRole("checkbox", { name: "Recordarme" }).click();
  await button(page, "Entrar").click();
}

export async function choose(page: Page, entry: string): Promise<void> {  // from the menu
  await button(page, "Menú").click();
  await page.waitForTimeout(800);  // an earlier one slides out, this one in
  await button(page, entry).press("Enter");  // the last ones are out of sight in a low window
}
