namespace Tirro.Shell;

/// <summary>Asks for a shape of the window for as long as it is enabled.</summary>
public sealed class OrientationLock : Component
{
    public required OrientationOverride Mode { get; init; }

    protected override void EnableStep() => OrientationLockHub.PushOrientation(Mode);

    protected override void DisableStep() => OrientationLockHub.PopOrientation(Mode);
}
