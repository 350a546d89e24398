using static Gallery.Parts;

namespace Gallery;

/// Everything that can be clicked, dragged or typed into, and a line that tells what happened.
public static class ControlsScene
{
    public static SceneObject Build()
    {
        var told = new TextLabel { Text = "Try something.", Style = Looks.Text("Body 1"), Colour = Looks.Colour("text-primary") };
        var clicks = 0;
        var group = new ToggleGroup();
        var filled = new RectNode { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1) };
        var knob = new RectNode { AnchorMin = new(0, 0.5f), AnchorMax = new(0, 0.5f), SizeDelta = new(20) };
        return new SceneObject("Controls")
        {
            new Canvas(), new RoundedImage { Colour = Looks.Colour("surface-page") }, group,
            new SceneObject("Told") { At(20, 24, 372, 60), told },
            Button("Push", 96, () => told.Text = $"Pushed {++clicks} times."),
            new SceneObject("Slider")
            {
                At(20, 180, 372, 44), new RoundedImage { Colour = Colour.Clear },
                new Slider { Filled = filled, Knob = knob, Changed = { v => told.Text = $"The slider is at {v:0.00}." } },
                new SceneObject("Track")
                {
                    new RectNode { AnchorMin = new(0, 0.5f), AnchorMax = new(1, 0.5f), SizeDelta = new(0, 6) },
                    new RoundedImage { Radius = 3, Colour = Looks.Colour("bar-track") },
                    new SceneObject("Filled") { filled, new RoundedImage { Radius = 3, Colour = Looks.Colour("accent1") } },
                },
                new SceneObject("Knob") { knob, new RoundedImage { Radius = 10, Shadow = Looks.Elevation("2") } },
            },
            Field("Search songs", 320, FieldContent.Standard, told), Field("A number", 384, FieldContent.Integer, told),
            Field("Password", 448, FieldContent.Password, told),
        }.With(new[] { "Auto", "Chromatic", "By ear" }.Select((name, i) => Choice(name, i, group, told)));
    }

    private static SceneObject Field(string hint, float y, FieldContent content, TextLabel told)
    {
        var label = new TextLabel { Style = Looks.Text("Body 1"), Colour = Looks.Colour("text-primary"), VerticalAlign = VerticalAlignment.Middle };
        var placeholder = new TextLabel { Text = hint, Style = Looks.Text("Body 1"), Colour = Looks.Colour("text-tertiary"), VerticalAlign = VerticalAlignment.Middle };
        RectNode Mark(float width) => new() { AnchorMin = new(0, 0.5f), AnchorMax = new(0, 0.5f), Pivot = new(0, 0.5f), SizeDelta = new(width, 24) };
        var (caret, selection) = (Mark(2), Mark(0));
        return new(hint)
        {
            At(20, y, 372, 48), new RoundedImage { Radius = 16, Border = 1.5f, BorderColour = Looks.Colour("border-default") },
            new TextField
            {
                Label = label, Placeholder = placeholder, CaretRect = caret, SelectionRect = selection, Content = content,
                Changed = { text => told.Text = $"Typed: {text}" }, Ended = { text => told.Text = $"Done: {text}" },
            },
            new SceneObject("Area")
            {
                RectNode.Fill(12), new Mask(),
                new SceneObject("Selection", active: false) { selection, new RoundedImage { Colour = Looks.Colour("blue/100") } },
                new SceneObject("Placeholder") { RectNode.Fill(), placeholder },
                new SceneObject("Text") { RectNode.Fill(), label },
                new SceneObject("Caret", active: false) { caret, new RoundedImage { Colour = Looks.Colour("accent1") } },
            },
        };
    }

    private static SceneObject Choice(string name, int place, ToggleGroup group, TextLabel told)
    {
        var look = new RoundedImage { Radius = Radii.Capsule, Colour = Colour.Clear };
        return new(name)
        {
            At(20 + place * 124, 250, 124, 44), look,
            new Toggle
            {
                Group = group,
                Changed =
                {
                    on => look.Colour = on ? Looks.Colour("white/default") : Colour.Clear,
                    on => told.Text = on ? $"\"{name}\" is on." : told.Text,
                },
            },
            Text(name, "Title 3", 0, 12, null, 124, HorizontalAlignment.Center),
        };
    }
}
