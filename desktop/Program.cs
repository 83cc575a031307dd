using Engine;

// A play script makes the game play by itself, for tests and pictures: Blastrix.Desktop --play script.txt
var script = args is ["--play", var path] ? PlayScript.Read(path) : null;

using var window = new WindowHost("Blastrix", script: script);
window.Run();
return 0;
