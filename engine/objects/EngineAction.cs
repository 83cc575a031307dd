namespace Engine;

// The engine's own callback types, for callbacks that content may wire up and that may be left unset.

public delegate void EngineAction();
public delegate void EngineAction<in T>(T argument);
public delegate void EngineAction<in T1, in T2>(T1 first, T2 second);
public delegate void EngineAction<in T1, in T2, in T3>(T1 first, T2 second, T3 third);
