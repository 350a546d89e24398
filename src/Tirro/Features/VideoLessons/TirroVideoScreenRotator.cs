using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Turns the screen by a button, for as long as the button is there.</summary>
public sealed class TirroVideoScreenRotator : LifecycleBehaviour
{
    private OrientationOverride _lock = OrientationOverride.None;

    public required Icon Image { get; init; }

    public IconShape Full { get; init; } = Looks.Icon("full-screen");

    public IconShape Minimize { get; init; } = Looks.Icon("full-screen-exit");

    public OrientationOverride OrientationLock
    {
        get => _lock;
        set
        {
            if (_lock != OrientationOverride.None)
                OrientationLockHub.PopOrientation(_lock);
            _lock = value;
            if (_lock != OrientationOverride.None)
                OrientationLockHub.PushOrientation(_lock);
        }
    }

    public void OnClicked()
    {
        Image.Rect.PunchScale(new(-0.1f), 0.2f, 1, 1);
        OrientationLock =
            LayoutManager.IsLandscape ? OrientationOverride.LockPortrait : OrientationOverride.LockLandscape;
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SubscribeUntilDisable(
            LayoutManager.Instance?.Orientation,
            orientation => Image.Shape = orientation == Orientations.Portrait ? Full : Minimize);
    }

    protected override void DisableStep()
    {
        OrientationLock = OrientationOverride.None;
        base.DisableStep();
    }
}
