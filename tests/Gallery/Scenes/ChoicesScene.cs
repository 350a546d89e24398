using static Gallery.Parts;

namespace Gallery;

/// Choices of which one or several count: a list that opens above the page, and marks that come and go.
public static class ChoicesScene
{
    private static readonly string[] Strings = ["Standard", "Low G", "Baritone", "One step down", "Half a step down"];

    public static SceneObject Build()
    {
        TextLabel told = new() { Text = "Choose something.", Style = Looks.Text("Body 1"), Colour = Looks.Colour("text-primary") };
        return new SceneObject("Choices")
        {
            new Canvas(), new RoundedImage { Colour = Looks.Colour("surface-page") },
            new SceneObject("Told") { At(20, 24, 372, 60), told },
            Tunings(told),
            Check("Left-handed", 160, told), Check("Show fingers", 212, told), Check("Not today", 264, told, usable: false),
        };
    }

    private static SceneObject Tunings(TextLabel told)
    {
        TextLabel caption = Words();
        SceneObject list = new("List", active: false)
        {
            new RectNode { AnchorMin = Vector2.Zero, AnchorMax = new(1, 0), Pivot = new(0.5f, 1), Position = new(0, -6) },
            new RoundedImage { Radius = 16, Shadow = Looks.Elevation("3") },
            new VerticalGroup { Padding = new(6), ForceExpand = (true, false) }, new SizeToContent { Vertical = Fit.Preferred },
        };
        Dropdown tunings = new()
        {
            Options = Strings, Caption = caption, List = list, Row = Row, Changed = { i => told.Text = $"{Strings[i]}, then." },
        };
        return new("Tunings")
        {
            At(20, 84, 372, 48), new RoundedImage { Radius = 16, Border = 1.5f, BorderColour = Looks.Colour("border-default") },
            tunings, new SceneObject("Caption") { RectNode.Fill(14), caption }, Icon("chevron-down", 336, 14, 20, "text-secondary"), list,
        };
    }

    private static SceneObject Row()
    {
        RoundedImage look = new() { Radius = 10, Colour = Colour.Clear };
        SceneObject mark = new("Mark") { new RectNode { Anchor = new(1, 0.5f), Position = new(-20, 0), SizeDelta = new(20) }, new Icon { Shape = Looks.Icon("check"), Colour = Looks.Colour("accent1") } };
        TextLabel label = Words();
        return new("Row")
        {
            new LayoutElement { Preferred = new(-1, 44) }, look, mark, new SceneObject("Label") { RectNode.Fill(10), label },
            new DropdownRow
            {
                Label = label, Mark = mark,
                StateChanged = { state => look.Colour = state == ControlState.Normal ? Colour.Clear : Looks.Colour("blue/50") },
            },
        };
    }

    private static SceneObject Check(string name, float y, TextLabel told, bool usable = true)
    {
        SceneObject mark = new("Mark") { RectNode.Fill(4), new Icon { Shape = Looks.Icon("check"), Colour = Looks.Colour("accent1") } };
        RoundedImage box = new() { Radius = 8, Border = 1.5f, BorderColour = Looks.Colour("border-default") };
        return new(name)
        {
            At(20, y, 372, 44), new HitArea(), new Group { Interactable = usable, Alpha = usable ? 1 : 0.4f },
            new Toggle
            {
                Mark = mark, Changed = { on => told.Text = $"{name}: {(on ? "yes" : "no")}." },
                StateChanged = { state => box.BorderColour = Looks.Colour(state == ControlState.Focused ? "accent1" : "border-default") },
            },
            new SceneObject("Box") { At(2, 8, 28, 28), box, mark }, Text(name, "Body 1", 44, 12),
        };
    }

    private static TextLabel Words() =>
        new() { Style = Looks.Text("Body 1"), Colour = Looks.Colour("text-primary"), VerticalAlign = VerticalAlignment.Middle };
}
