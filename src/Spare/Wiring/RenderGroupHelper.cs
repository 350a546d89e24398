namespace Orvo.UI;

/// <summary>Makes a group hittable only while it is visible.</summary>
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
