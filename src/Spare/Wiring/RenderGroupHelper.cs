namespace Orvo.UI;

/// <summary>Lets the pointer through what can't be seen.</summary>
public sealed class RenderGroupHelper : Behaviour
{
    public Group? RenderGroup { get; init; }

    public bool BlocksRaycastsControlledByAlpha { get; set; } = true;

    protected override void UpdateStep()
    {
        if (BlocksRaycastsControlledByAlpha)
            RenderGroup?.IsHitTestVisible = RenderGroup.Alpha != 0;
    }
}
