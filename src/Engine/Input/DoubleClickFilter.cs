namespace Engine;

/// <summary>Quick clicks in one place are all for what the first of them was for: what that has brought up gets none,
/// however many follow.</summary>
internal sealed class DoubleClickFilter
{
    /// <summary>Seconds, and logical pixels, between two taps of a finger that belong together. Those of a mouse are
    /// counted by whoever reports them.</summary>
    private const double MaxPauseSeconds = 0.5;
    private const float MaxDistance = 32;

    private SceneObject? _firstTarget;
    private Vector2 _position;
    private double _time = double.NegativeInfinity;
    private bool _wasDragged;

    /// <summary>Whether somebody who pressed there has seen what it hit.</summary>
    public bool Accepts(SceneObject? hit, in PointerChange press, Stage stage)
    {
        var clicked = PointerCalls.HandlerOf<IPointerClick>(hit);
        var now = stage.Clock.UnscaledTime;
        var isTappedAgain = press.Id != 0 && now - _time < MaxPauseSeconds
            && Vector2.Distance(press.Position, _position) < MaxDistance * stage.Surface.Density;
        // Where nothing came up, whoever is so quick has gone on to what lies beside it.
        if (_wasDragged || !(press.IsRepeated || isTappedAgain)
            || PointerCalls.HandlerOf<IPointerClick>(stage.Renderer.Hit(_position)?.Object) == _firstTarget)
        {
            _firstTarget = clicked;
        }

        _position = press.Position;
        _time = now;
        _wasDragged = false;
        return clicked == _firstTarget;
    }

    /// <summary>The latest press became a drag and was no click, whoever counts it as one: the next is a
    /// first.</summary>
    public void OnDragged() => _wasDragged = true;
}
