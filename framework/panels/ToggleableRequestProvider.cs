/*
 * Turns calls for a panel, made from anywhere in the program, into events that the panel groups
 * can react to, so a caller needs only an ID and no reference to the panel or its group. A call
 * packs the ID and the handling flags into a ToggleableRequestArgs, picks the event for the
 * action, and passes both to Raise. The events belong to the singleton's instance. The static
 * methods skip a missing instance, while the static event properties need one.
 */
namespace Norvane;

/// <summary>How a request treats the panel that the group is already showing. The flags can be combined.</summary>
[Flags]
public enum OtherToggleableGroupHandling
{
    /// <summary>
    /// Neither flag is set. Both flags together give 1 | 2 = 3, so test each one as a bit and not
    /// by equality.
    /// </summary>
    None = 0,
    /// <summary>The requested panel waits until the other one has closed.</summary>
    WaitForOtherDisappear = 1,
    /// <summary>The other panel closes without its animation.</summary>
    OtherClosesImmediately = 2,
}

/// <summary>Identifies a panel by its actor's ID, given as text or as a key. The key takes precedence.</summary>
public record struct ToggleableRequestArgs(string MainIDAsString, GenericKey? MainIDAsGenericKey = null,
    OtherToggleableGroupHandling OtherHandling = OtherToggleableGroupHandling.None)
{
    /// <summary>
    /// These fields take the place of the properties that a positional record would generate, and
    /// they start with the constructor's arguments. A default struct skips the constructor, so its
    /// text is null.
    /// </summary>
    public string MainIDAsString = MainIDAsString;
    public GenericKey? MainIDAsGenericKey = MainIDAsGenericKey;
    public OtherToggleableGroupHandling OtherHandling = OtherHandling;

    public string MainID
    {
        // The conditional binds more loosely than ??, so the empty text only replaces a null text
        // and not a null ID of a live key. With a live key "A" and the text "B" the result is "A".
        // Without a key it is "B", and without both it is "".
        readonly get => MainIDAsGenericKey.IsAlive() ? MainIDAsGenericKey.ID : MainIDAsString ?? "";
        // Changes only the text, so a live key still decides what the getter returns.
        set => MainIDAsString = value;
    }

    /// <summary>
    /// Also true for requests made through the GenericKey overloads below, because they pass on the
    /// key's ID as text.
    /// </summary>
    public readonly bool IsDefinerKeyNull() => !MainIDAsGenericKey.IsAlive();
}

/// <summary>Opens and closes panels by ID. Every active group that contains the panel handles the request.</summary>
public class ToggleableRequestProvider : PersistentSingleton<ToggleableRequestProvider>
{
    /// <summary>
    /// Each action has its own event, and an immediate request differs from an animated one by its
    /// event and not by its arguments.
    /// </summary>
    [Authored] EventField<ToggleableRequestArgs> _openRequest = new();
    [Authored] EventField<ToggleableRequestArgs> _openImmediateRequest = new();
    [Authored] EventField<ToggleableRequestArgs> _closeRequest = new();
    [Authored] EventField<ToggleableRequestArgs> _closeImmediateRequest = new();
    [Authored] EventField<ToggleableRequestArgs> _toggleRequest = new();
    [Authored] EventField<ToggleableRequestArgs> _openPreviousRequest = new();

    /// <summary>
    /// For code that listens to the requests. These properties dereference the instance without a
    /// check, so use them only while the provider exists.
    /// </summary>
    public static EventField<ToggleableRequestArgs> OpenRequest => instance!._openRequest;
    public static EventField<ToggleableRequestArgs> OpenImmediateRequest => instance!._openImmediateRequest;
    public static EventField<ToggleableRequestArgs> CloseRequest => instance!._closeRequest;
    public static EventField<ToggleableRequestArgs> CloseImmediateRequest => instance!._closeImmediateRequest;
    public static EventField<ToggleableRequestArgs> ToggleRequest => instance!._toggleRequest;
    public static EventField<ToggleableRequestArgs> OpenPreviousRequest => instance!._openPreviousRequest;

    /// <summary>
    /// The other overloads end here. OpenToggleable("Shop", immediate: true) builds arguments with
    /// the text "Shop", no key and no flags, and raises the immediate event.
    /// </summary>
    public static void OpenToggleable(ToggleableRequestArgs toggleableRequestArgs, bool immediate = false) =>
        Raise(immediate ? instance?._openImmediateRequest : instance?._openRequest, toggleableRequestArgs);

    public static void OpenToggleable(string toggleableName, OtherToggleableGroupHandling handling = OtherToggleableGroupHandling.None,
        bool immediate = false) =>
        OpenToggleable(new(toggleableName, null, handling), immediate);

    /// <summary>
    /// Reads the ID at once, so the key must not be null, and the request no longer depends on the
    /// key afterwards.
    /// </summary>
    public static void OpenToggleable(GenericKey toggleableName, OtherToggleableGroupHandling handling = OtherToggleableGroupHandling.None,
        bool immediate = false) =>
        OpenToggleable(toggleableName.ID, handling, immediate);

    /// <summary>
    /// Mirrors opening: the flag selects one of the two closing events, and the arguments are
    /// passed on unchanged.
    /// </summary>
    public static void CloseToggleable(ToggleableRequestArgs toggleableRequestArgs, bool immediate = false) =>
        Raise(immediate ? instance?._closeImmediateRequest : instance?._closeRequest, toggleableRequestArgs);

    public static void CloseToggleable(string toggleableName, OtherToggleableGroupHandling handling = OtherToggleableGroupHandling.None,
        bool immediate = false) =>
        CloseToggleable(new(toggleableName, null, handling), immediate);

    public static void CloseToggleable(GenericKey toggleableName, OtherToggleableGroupHandling handling = OtherToggleableGroupHandling.None,
        bool immediate = false) =>
        CloseToggleable(toggleableName.ID, handling, immediate);

    /// <summary>Goes back from the given panel to the one that was open before it.</summary>
    public static void OpenPreviousOfGivenToggleable(ToggleableRequestArgs toggleableRequestArgs) =>
        Raise(instance?._openPreviousRequest, toggleableRequestArgs);

    public static void OpenPreviousOfGivenToggleable(string toggleableName, OtherToggleableGroupHandling handling =
        OtherToggleableGroupHandling.None) =>
            OpenPreviousOfGivenToggleable(new(toggleableName, null, handling));

    public static void OpenPreviousOfGivenToggleable(GenericKey toggleableName, OtherToggleableGroupHandling handling =
        OtherToggleableGroupHandling.None) =>
            OpenPreviousOfGivenToggleable(toggleableName.ID, handling);

    /// <summary>
    /// There is one toggle event with no immediate variant. Whether to open or close is left to the
    /// listeners, since the panel's status is not known here.
    /// </summary>
    public static void Toggle(ToggleableRequestArgs toggleableRequestArgs) => Raise(instance?._toggleRequest, toggleableRequestArgs);

    public static void Toggle(string toggleableName, OtherToggleableGroupHandling handling = OtherToggleableGroupHandling.None) =>
        Toggle(new(toggleableName, null, handling));

    public static void Toggle(GenericKey toggleableName, OtherToggleableGroupHandling handling = OtherToggleableGroupHandling.None) =>
        Toggle(toggleableName.ID, handling);

    // Does nothing while the application quits, when the provider is gone.
    static void Raise(EventField<ToggleableRequestArgs>? request, ToggleableRequestArgs args)
    {
        // The pattern covers two cases at once: no provider, which gives a null event, and an
        // event that has no key assigned. In both the request is dropped without an error.
        if (request is { HasEventKey: true }) request.Raise(null, args);
    }
}
