namespace Tirro.UI;

/// <summary>Shows three vibrating strings while something takes time. Its object starts inactive.</summary>
public sealed class BusyIndicator : Behaviour
{
    private const float ShowDelaySeconds = 1;

    private const int StringCount = 3;
    private const int PointsPerString = 12;
    private const float Height = 44;
    private const float Gap = 14;
    private const float MaxAmplitude = 5;

    /// <summary>The time from the plucking of one string to that of the next.</summary>
    private const float StaggerSeconds = 0.22f;

    private const float PluckIntervalSeconds = 1.1f;

    private readonly Line[] _lines = [.. Enumerable.Range(0, StringCount).Select(static _ => new Line
    {
        Thickness = 3, Colour = Theme.Colour("action-primary"), IsHitTestVisible = false,
    })];

    /// <summary>Two lists of points for each line: one is shown while the other is filled.</summary>
    private readonly Vector2[][] _shapes =
        [.. Enumerable.Range(0, 2 * StringCount).Select(static _ => new Vector2[PointsPerString + 1])];

    private bool _usesFirstShapes;
    private float _seconds;

    /// <summary>Counts the calls of <see cref="Show"/> and <see cref="Hide"/>, so that a later call cancels a delayed
    /// one.</summary>
    private int _request;

    /// <summary>Shows the strings after a second, unless <see cref="Hide"/> is called before. Short waits then show
    /// nothing.</summary>
    public void Show()
    {
        var request = ++_request;
        Stage.Running.Delays.Call(ShowDelaySeconds, () =>
        {
            if (request == _request && Exists)
                Object.Active = true;
        });
    }

    public void Hide()
    {
        _request++;
        Object.Active = false;
    }

    protected override void WakeStep()
    {
        Object.Add(new RoundedImage { Radius = 24, Shadow = Theme.Elevation("2"), IsHitTestVisible = false });
        Object.With(_lines.Select(static (line, i) =>
            new SceneObject("String") { Anchored.Middle(0, Height, (i - (StringCount - 1) / 2f) * Gap), line }));
    }

    protected override void EnableStep()
    {
        _seconds = 0;
        UpdateStrings();
    }

    protected override void UpdateStep()
    {
        _seconds += Stage.Running.Clock.UnscaledDelta;
        UpdateStrings();
    }

    private void UpdateStrings()
    {
        _usesFirstShapes = !_usesFirstShapes;
        for (var i = 0; i < StringCount; i++)
        {
            var shape = _shapes[_usesFirstShapes ? i : i + StringCount];
            var elapsed = _seconds - i * StaggerSeconds;
            var amplitude = elapsed < 0 ? 0 : MaxAmplitude * GetDeflection(elapsed % PluckIntervalSeconds);
            for (var point = 0; point <= PointsPerString; point++)
            {
                shape[point] = new(
                    amplitude * MathF.Sin(MathF.PI * point / PointsPerString), Height * point / PointsPerString);
            }

            _lines[i].Points = shape;
        }
    }

    /// <summary>The deflection of a plucked string after some seconds.</summary>
    private static float GetDeflection(float seconds) =>
        // Six vibrations a second, which the eye can follow.
        MathF.Exp(-3 * seconds) * MathF.Sin(2 * MathF.PI * 6 * seconds);
}
