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
        }.With(new[] { "Auto", "Chromatic", "By ear" }.Select((name, i) => Choice(name, i, group, told)));
    }

    private static SceneObject Button(string text, float y, Action clicked)
    {
        var look = new RoundedImage
        {
            Gradient = Looks.Gradient("action gradient"), Radius = Radii.Capsule, Shadow = Looks.Elevation("2"),
        };
        return new(text)
        {
            At(20, y, 372, 52), look,
            new Button
            {
                Clicked = { clicked },
                StateChanged =
                {
                    state => look.Rect.TweenScale(state == ControlState.Pressed ? 0.97f : 1, 0.1f),
                    state => look.Border = state == ControlState.Focused ? 2 : 0,
                },
            },
            Text(text, "Button 1", 0, 15, "text-on-action", 372, HorizontalAlignment.Center),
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
