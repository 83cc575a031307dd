namespace Blastrix;

/// <summary>The on-screen joystick: its two parts, how far it reaches, and how it comes to rest after a release.</summary>
public class DS_UIJoystick : DataSet
{
    /// <summary>How far the knob travels from the middle of the base.</summary>
    public float JoystickRadius = 500;
    /// <summary>A knob nearer than this points nowhere.</summary>
    public float DeadZone = 1;
    /// <summary>Seconds after a release before the stick begins to come to rest.</summary>
    public float TimeSpanToStartDeActiveDecrement;
    /// <summary>The knob goes back by this number divided by its distance, each frame: ever faster.</summary>
    public float DeActiveDecrement = 100;
    /// <summary>The base, shown where the finger goes down.</summary>
    public RectTransform JoystickHandleContainer;
    /// <summary>The knob, a child of the base.</summary>
    public RectTransform JoystickMovementHandle;
    /// <summary>Where the knob would be by now, since the last release.</summary>
    [RunTime] public Vector2 CurrentDeActiveInput;
}

public class MNF_UIJoystick : TemplateSingleDataManifest<DS_UIJoystick>;
