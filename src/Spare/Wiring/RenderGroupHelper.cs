namespace Orvo.UI;

/// <summary>Lets a group react to the pointer only while it is visible.</summary>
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
