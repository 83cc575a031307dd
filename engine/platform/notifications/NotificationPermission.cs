namespace Engine;

public enum PermissionStatus { NotRequested, Pending, Allowed, Denied }

/// <summary>Requests the permission to show notifications. On the desktop, it is always granted one frame later.</summary>
public sealed class NotificationPermission
{
    readonly int _requestedAt = Clock.Frame;

    static NotificationPermission() => Statics.OnReset(() => Answer = PermissionStatus.Allowed);

    /// <summary>The system's answer. Tests can change it.</summary>
    public static PermissionStatus Answer { get; set; } = PermissionStatus.Allowed;

    public PermissionStatus Status => Clock.Frame > _requestedAt ? Answer : PermissionStatus.Pending;
}
