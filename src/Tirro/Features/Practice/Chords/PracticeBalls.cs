/*
 * Lays out one PracticeBall per chord in a centred row within the container. CreateChordBalls
 * replaces the row, and GoTo then moves the emphasis to another index. Both end in the private
 * GoTo, which recalculates each position and scale from the index alone.
 */
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Shows the chords of a group as balls side by side, with the current one larger.</summary>
internal sealed class PracticeBalls(RectNode container)
{
    private const float SmallScale = 0.62f;
    private const float Gap = 16;
    private const float MoveSeconds = 0.25f;

    private readonly List<PracticeBall> _balls = [];

    public SceneObject Object { get; } = new("Chords to play") { container };

    public int Count => _balls.Count;

    public PracticeBall this[int index] => _balls[index];

    public void CreateChordBalls(IReadOnlyList<string> chords)
    {
        Object.DestroyChildren();
        _balls.Clear();
        _balls.AddRange(chords.Select(static chord => new PracticeBall(chord)));
        Object.With(_balls.Select(static ball => ball.Object));
        // Zero seconds puts new balls in place at once, without a slide.
        GoTo(0, 0);
    }

    public void GoTo(int index) => GoTo(index, MoveSeconds);

    /// <summary>Enlarges the ball at an index, and scales all balls down if they don't fit.</summary>
    private void GoTo(int index, float seconds)
    {
        // One ball counts in full and the others at 0.62. Three balls need 82 * 2.24 + 32 =
        // 215.68, so the row starts at -107.84 and a full-size first ball is centred at -66.84.
        var totalWidth = PracticeBall.Size * (1 + (_balls.Count - 1) * SmallScale) + Gap * (_balls.Count - 1);
        var scale = Math.Min(1, container.SizeDelta.X / totalWidth);
        var x = -totalWidth * scale / 2;
        for (var i = 0; i < _balls.Count; i++)
        {
            _balls[i].IsWaiting = i > index;
            var ballScale = scale * (i == index ? 1 : SmallScale);
            var rect = _balls[i].Object.Rect;
            Move(rect, new(x + PracticeBall.Size * ballScale / 2, 0), ballScale, seconds);
            x += PracticeBall.Size * ballScale + Gap * scale;
        }
    }

    private static void Move(RectNode rect, Vector2 position, float scale, float seconds)
    {
        // A move still running would otherwise keep pulling the ball towards its former place.
        Stage.Running.Tweens.Kill(rect);
        if (seconds > 0)
        {
            rect.TweenPosition(position, seconds);
            rect.TweenScale(scale, seconds);
        }
        else
        {
            rect.Position = position;
            rect.Scale = new(scale);
        }
    }
}
