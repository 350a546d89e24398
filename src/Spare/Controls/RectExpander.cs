/*
 * Moves the rectangle's offsets outwards on enabling and puts the saved ones back on disabling, so
 * offsets set by others in between are lost.
 */
namespace Orvo.UI.Visual;

/// <summary>Enlarges a rectangle on each side while it is enabled.</summary>
public sealed class RectExpander : Component
{
    private Vector2 _oldOffsetMin;
    private Vector2 _oldOffsetMax;

    public Padding Extend { get; init; }

    public RectNode TargetObject { get => field ?? Rect; init; }

    protected override void EnableStep()
    {
        _oldOffsetMin = TargetObject.OffsetMin;
        _oldOffsetMax = TargetObject.OffsetMax;
        // With a left padding of 4, a minimum x of 10 becomes 6.
        TargetObject.SetOffsets(
            _oldOffsetMin - new Vector2(Extend.Left, Extend.Bottom),
            _oldOffsetMax + new Vector2(Extend.Right, Extend.Top));
    }

    protected override void DisableStep() => TargetObject.SetOffsets(_oldOffsetMin, _oldOffsetMax);
}
