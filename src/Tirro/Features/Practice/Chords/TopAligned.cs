namespace Tirro.Practice;

/// <summary>Keeps something that is scaled to its room at the upper end of it on an upright screen, and in the middle
/// of it on a wide one.</summary>
internal sealed class TopAligned : Component, ISizeChanged
{
    /// <summary>Of what is shown.</summary>
    public required Vector2 Shape { get; init; }

    public void SizeChanged()
    {
        if (Object.Parent?.Get<RectNode>() is not { Width: > 0 } room)
            return;
        var spare = Math.Max(0, room.Height - Shape.Y * room.Width / Shape.X);
        var (width, height) = (Stage.Running.Surface.Width, Stage.Running.Surface.Height);
        var below = height > width ? spare : spare / 2;
        Rect.SetOffsets(new(0, below), new(0, below - spare));
    }

    protected override void EnableStep() => SizeChanged();
}
