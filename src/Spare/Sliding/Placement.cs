/*
 * Copies a rectangle's layout as a value, which can be applied to another rectangle at once or
 * gradually. FromRect takes the snapshot, and ApplyTo writes it back, also for each step of
 * ApplyAnimated.
 */
namespace Spare;

/// <summary>The position and size of a rectangle in its parent.</summary>
internal readonly record struct Placement(
    Vector2 Pivot, Vector2 Position, Vector2 AnchorMin, Vector2 AnchorMax, Vector2 SizeDelta)
{
    public static Placement FromRect(RectNode rect) =>
        new(rect.Pivot, rect.Position, rect.AnchorMin, rect.AnchorMax, rect.SizeDelta);

    public void ApplyTo(RectNode rect)
    {
        rect.Pivot = Pivot;
        rect.Position = Position;
        rect.AnchorMin = AnchorMin;
        rect.AnchorMax = AnchorMax;
        rect.SizeDelta = SizeDelta;
    }

    /// <summary>Moves a rectangle gradually to this placement. A running movement is stopped.</summary>
    public void ApplyAnimated(RectNode rect, float seconds, Ease ease, Action done)
    {
        var from = FromRect(rect);
        // A lambda in a struct can't capture "this", so it uses a copy.
        var to = this;
        var progress = 0f;
        Stage.Running.Tweens.Kill(rect);
        // Each step blends from the fixed start, not from the last step: at progress 0.25, an X
        // from 0 to 200 becomes 50.
        rect.TweenFloat(() => progress, value => Lerp(from, to, progress = value).ApplyTo(rect), 1, seconds)
            .Ease(ease).Completed(done);
    }

    private static Placement Lerp(Placement from, Placement to, float progress) => new(
        Vector2.Lerp(from.Pivot, to.Pivot, progress), Vector2.Lerp(from.Position, to.Position, progress),
        Vector2.Lerp(from.AnchorMin, to.AnchorMin, progress), Vector2.Lerp(from.AnchorMax, to.AnchorMax, progress),
        Vector2.Lerp(from.SizeDelta, to.SizeDelta, progress));
}
