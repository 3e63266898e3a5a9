// The few texts that a page must show before, or instead of, the program. All others are the program's own.

const SPANISH = {
  language: "es",
  loading: "Cargando",
  trying: "La descarga se ha interrumpido. Lo intentamos otra vez…",
  noGraphics: "Tu navegador no puede mostrar 3D. Actualízalo, activa la aceleración por hardware o prueba con otro.",
  noProgram: "Tu navegador es demasiado antiguo para Zelmora. Actualízalo o prueba con otro.",
  noConnection: "Zelmora no se ha podido descargar. Comprueba tu conexión y vuelve a cargar la página.",
  noPicture: "La vista 3D se ha interrumpido y volverá en un momento. Si tarda, guarda tu proyecto y vuelve a cargar la página.",
  stopped: "Zelmora se ha detenido por un error. Vuelve a cargar la página para continuar.",
  reload: "Volver a cargar",
};

const ENGLISH: typeof SPANISH = {
  language: "en",
  loading: "Loading",
  trying: "The download was interrupted. Trying again…",
  noGraphics: "Your browser can't show 3D. Update it, turn on hardware acceleration or try another one.",
  noProgram: "Your browser is too old for Zelmora. Update it or try another one.",
  noConnection: "Zelmora couldn't be downloaded. Check your connection and reload the page.",
  noPicture: "The 3D view was interrupted and will be back in a moment. If it isn't, save your project and reload the page.",
  stopped: "Zelmora has stopped because of an error. Reload the page to continue.",
  reload: "Reload",
};

export const texts = (navigator.language || "es").startsWith("es") ? SPANISH : ENGLISH;
