using System.Reflection;
using Engine;

// Blastrix.Desktop [scene] [--play script]: another scene to begin with, and a script that plays by itself, for tests and pictures.
var play = Array.IndexOf(args, "--play");
var script = play >= 0 && play + 1 < args.Length ? PlayScript.Read(args[play + 1]) : null;
var scene = args.Length > 0 && play != 0 ? args[0] : "Preload";

using var window = new WindowHost("Blastrix", script: script);
try { Content.Load(Folders.Content, Assembly.Load("Norvane"), Assembly.Load("Blastrix")); }
catch (BrokenContentException broken)
{
    Console.Error.WriteLine(broken.Message);
    return 1;
}
_ = Scenes.Load(scene);
window.Run();
return 0;
