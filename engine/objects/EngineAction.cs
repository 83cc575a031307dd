namespace Engine;

// The engine's own delegate types, for optional callbacks that content can set.

public delegate void EngineAction();
public delegate void EngineAction<in T>(T argument);
public delegate void EngineAction<in T1, in T2>(T1 first, T2 second);
public delegate void EngineAction<in T1, in T2, in T3>(T1 first, T2 second, T3 third);
