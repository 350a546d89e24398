/*
 * Builds a row of the checklist: a card with the text, an empty ring at the right, and a green
 * tick that is handed to the toggle as its mark.
 */
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>A skill that the learner ticks.</summary>
internal static class DiplomaCheckBox
{
    private const float Radius = 18;

    public static SceneObject Setup(string text, Toggle toggle)
    {
        // The mark starts inactive, and the same object goes into the card below, so what the
        // toggle does with its mark shows there.
        toggle.Mark = new SceneObject("Checked", active: false)
        {
            RectNode.Fill(), new RoundedImage
            {
                Radius = Radius, Colour = Theme.Colour("surface-success"), Border = 2,
                BorderColour = Theme.Colour("icon-success"),
            },
            new SceneObject("Tick")
            {
                Anchored.Right(18, 26, 26),
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("icon-success") },
                Parts.Icon("check", Anchored.Middle(18, 18), "white/default"),
            },
        };
        // The text keeps 54 free at the right: 18 of margin and 26 of ring leave a gap of 10.
        return Selection.Card(text, Radius, toggle).With(new LayoutElement { Preferred = new(-1, 56) }).With(
            new SceneObject("Ring")
            {
                Anchored.Right(18, 26, 26), new Ring { Thickness = 2, Colour = Theme.Colour("border-strong") },
            },
            toggle.Mark, Parts.Line(text, "Title 2", Anchored.Inside(20, 0, 54, 0)));
    }
}
