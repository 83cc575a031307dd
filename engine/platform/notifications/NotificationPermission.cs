namespace Engine;

public enum PermissionStatus { NotRequested, Pending, Allowed, Denied }

/// <summary>Asks the system whether the game may show notifications. A desktop always allows it, one frame later.</summary>
public sealed class NotificationPermission
{
    readonly int requestedAt = Clock.Frame;

    static NotificationPermission() => Statics.OnReset(() => Answer = PermissionStatus.Allowed);

    /// <summary>What the system says. Tests can refuse.</summary>
    public static PermissionStatus Answer { get; set; } = PermissionStatus.Allowed;

    public PermissionStatus Status => Clock.Frame > requestedAt ? Answer : PermissionStatus.Pending;
}
