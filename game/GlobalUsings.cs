global using System.Collections;
global using System.Diagnostics.CodeAnalysis;
global using System.Numerics;
global using Engine;
global using Norvane;
// The framework's own types, where the standard library has namesakes.
global using EventArgs = Norvane.EventArgs;
global using Timer = Norvane.Timer;
