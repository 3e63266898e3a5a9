// A line over the running program, about what only the page knows.

const notice = document.createElement("p");
notice.id = "notice";
notice.role = "alert";

export function showNotice(text: string): void {
  document.body.append(notice);  // empty at first, so that assistive technology hears of the change
  notice.textContent = text;
}

export function hideNotice(): void {
  notice.remove();
  notice.textContent = "";
}
