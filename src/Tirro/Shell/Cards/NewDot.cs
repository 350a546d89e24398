namespace Tirro.Shell;

/// <summary>A dot that marks something the learner has not opened yet. Hidden until it is activated.</summary>
internal static class NewDot
{
    public const float Size = 16;

    public static SceneObject Build(RectNode rect) => new("New", active: false)
    {
        rect, new RoundedImage { Radius = CornerRadius.Capsule, IsHitTestVisible = false },
        new SceneObject("Dot")
        {
            RectNode.Fill(3), new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour("coral/500"), IsHitTestVisible = false,
            },
        },
    };
}
