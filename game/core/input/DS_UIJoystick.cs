namespace Blastrix;

/// <summary>The on-screen joystick: its two parts, its radius, and how it returns to the middle after a release.</summary>
public class DS_UIJoystick : DataSet
{
    /// <summary>How far the knob travels from the middle of the base.</summary>
    public float JoystickRadius = 500;
    /// <summary>Closer to the middle than this, the knob gives no direction.</summary>
    public float DeadZone = 1;
    /// <summary>Seconds from a release until the stick starts to return.</summary>
    public float TimeSpanToStartDeActiveDecrement;
    /// <summary>Each frame the knob moves back by this number divided by its distance, so it accelerates.</summary>
    public float DeActiveDecrement = 100;
    /// <summary>The base, shown where the finger goes down.</summary>
    public RectTransform JoystickHandleContainer;
    /// <summary>The knob, a child of the base.</summary>
    public RectTransform JoystickMovementHandle;
    /// <summary>Position of the returning knob since the last release.</summary>
    [RunTime] public Vector2 CurrentDeActiveInput;
}

public class MNF_UIJoystick : TemplateSingleDataManifest<DS_UIJoystick>;
