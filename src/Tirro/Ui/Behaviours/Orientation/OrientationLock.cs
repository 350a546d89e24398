namespace Tirro.UI;

/// <summary>Requests an orientation of the window while it is enabled.</summary>
public sealed class OrientationLock : Component
{
    public required OrientationOverride Mode { get; init; }

    protected override void EnableStep() => OrientationLockHub.PushOrientation(Mode);

    protected override void DisableStep() => OrientationLockHub.PopOrientation(Mode);
}
