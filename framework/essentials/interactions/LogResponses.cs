/*
 * Writes a log line for each contact that passes a filter. The four components differ only in the
 * kind of contact they listen to. Each picks a collider from its contact and leaves the text and
 * the decision to log to its own ContactLog.
 */
namespace Norvane;

/// <summary>Logs a contact, between two texts from the content.</summary>
public sealed class ContactLog
{
    /// <summary>If true, logs nothing in the running game.</summary>
    [Authored] bool _onlyIfEditor;
    [Authored] string _prefix = "";
    [Authored] string _suffix = "";

    public void Write(IActor? actor, Component collider)
    {
        // A null actor becomes empty text. With prefix "Hit", suffix "!" and a collider printed as
        // "Wall", the line reads "Hit Actor :  Collider : Wall !".
        if (!_onlyIfEditor) Log.Info($"{_prefix} Actor : {actor} Collider : {collider} {_suffix}", collider);
    }
}

[Toolkit]
public class MonoCollision2D_LogActor : Mono_Collision2DResponseBase
{
    [Authored, Inlined] ContactLog _log = new();
    public override void OnResponse(Contact contact, IActor? actor) => _log.Write(actor, contact.Own);
}

[Toolkit]
public class MonoTrigger2D_LogActor : Mono_Trigger2DResponseBase
{
    [Authored, Inlined] ContactLog _log = new();
    public override void OnResponse(Collider other, IActor? actor) => _log.Write(actor, other);
}

[Toolkit]
public class MonoCollision_LogActor : Mono_CollisionResponseBase
{
    [Authored, Inlined] ContactLog _log = new();
    public override void OnResponse(Contact3D contact, IActor? actor) => _log.Write(actor, contact.Other);
}

[Toolkit]
public class MonoTrigger_LogActor : Mono_TriggerResponseBase
{
    [Authored, Inlined] ContactLog _log = new();
    public override void OnResponse(Collider3D other, IActor? actor) => _log.Write(actor, other);
}
