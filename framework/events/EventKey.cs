namespace Norvane;

/// <summary>Names an event. A channel is identified by this ID together with the argument types.</summary>
public class EventKey : GenericKey
{
    [Authored] bool _isAsyncEvent;
    [Authored] bool _mustBeGlobal;
    [Authored] string _arg1Type = "";
    [Authored] string _arg2Type = "";
    [Authored] string _returnType = "";

    public bool IsAsyncEvent => _isAsyncEvent;
    /// <summary>Whether every field with this key is forced to the Global address.</summary>
    public bool MustBeGlobal => _mustBeGlobal;
    public string Arg1Type => _arg1Type;
    public string Arg2Type => _arg2Type;
    public string ReturnType => _returnType;

    public void SetupKey(string id, bool mustBeGlobal, string arg1Type, string arg2Type, string returnType, bool isAsyncEvent)
    {
        ID = id;
        _mustBeGlobal = mustBeGlobal;
        _arg1Type = arg1Type;
        _arg2Type = arg2Type;
        _returnType = returnType;
        _isAsyncEvent = isAsyncEvent;
    }
}
