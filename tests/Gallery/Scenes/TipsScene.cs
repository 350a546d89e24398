/*
 * Shows three kinds of overlay: a tooltip for each of three buttons, a menu near the right edge,
 * and a bubble that moves by itself. Build puts them on one page and adds Opening, which shows the
 * right tooltip and starts the bubble as soon as the page runs. The menu entries do nothing, since
 * only positions and looks matter here.
 */
using Spare;

namespace Gallery;

/// <summary>A tooltip, a moving bubble, and a menu that stays on the screen.</summary>
public static class TipsScene
{
    public static SceneObject Build()
    {
        SceneObject page = new("Tips") { new Canvas(), PageFrame.Background(), PageFrame.TitleBar("Tips") };
        // The names choose the tooltip's position in Tell, so they have to match the cases there.
        foreach (var (place, x) in new[] { ("Left", 20), ("Middle", 184), ("Right", 348) })
            page.Add(Buttons.Round("info", () => Tell(page, place), Anchored.TopLeft(x, 90, 44, 44)));
        return page.With(Menu(), Bubble()).With(new Opening());
    }

    /// <summary>
    /// The target is the middle of a button: 20, 184 and 348 plus half of 44 give 42, 206 and 370.
    /// Height is counted from the bottom of a page 892 high, and 138 from the top is 4 below the
    /// buttons. The scale turns page units into screen units. A name other than the first two
    /// counts as the right one.
    /// </summary>
    private static void Tell(SceneObject page, string place) => Tooltip.Show(
        Tooltips.Build, page,
        $"{place}: shows only songs that have singing in them. You can still switch it off while you play.",
        new Vector2(place switch { "Left" => 42, "Middle" => 206, _ => 370 }, 892 - 138) * page.Rect.Scale);

    /// <summary>Builds a menu that opens beside its button, and stays inside the screen.</summary>
    private static SceneObject Menu()
    {
        RectReference anchor = new();
        var button = Buttons.Round("three-dots", Nothing, Anchored.TopLeft(348, 300, 44, 44));
        // The menu follows this reference instead of the button itself, so it is set before the
        // position setter gets it.
        anchor.SetRect(button.Rect);
        var actions = Menus.Card(
            "Actions", Menus.Action("edit", "Rename", Nothing), Menus.Action("trash", "Delete", Nothing));
        // The pivot is the top right corner, so the card extends to the left and down from its
        // position. The height of 0 is only a start, as the content sets it.
        actions.Add(new RectNode { Pivot = Vector2.One, SizeDelta = new(220, 0) });
        actions.Add(new SizeToContent { Vertical = Fit.Preferred });
        actions.Add(new ContextMenuPositionSetter { Reference = anchor });
        return new SceneObject("Menu") { RectNode.Fill() }.With(button, actions);
    }

    private static SceneObject Bubble()
    {
        SceneObject bubble = new("Bubble")
        {
            Anchored.TopLeft(96, 560, 220, 44),
            new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-dark") },
            Tirro.UI.Parts.Text(
                "New: practise with me", "Button 2", RectNode.Fill(), "white/default", HorizontalAlignment.Center,
                VerticalAlignment.Middle),
        };
        // The bubble is both referred to and added as a child, so it is drawn inside the object
        // that moves it.
        return new SceneObject("Hover") { RectNode.Fill(), new HoverTooltipBubble { TooltipBubble = bubble }, bubble };
    }

    private static void Nothing() { }

    /// <summary>
    /// Waits for StartStep because the tooltip needs the page in place and the bubble is looked up
    /// among the objects below it.
    /// </summary>
    private sealed class Opening : Behaviour
    {
        protected override void StartStep()
        {
            Tell(Object, "Right");
            if (Object.GetBelow<HoverTooltipBubble>() is not { } bubble)
                return;
            // The values have to be set up before the animation that uses them.
            bubble.SetupAnimationValues();
            bubble.AnimateBubble();
        }
    }
}
