/*
 * Puts a button, a slider, segments, two input fields and a small form on one page. The first five
 * report to the label at the top through callbacks that replace its text, while the form fields
 * only show a valid and a failed state.
 */
using static Gallery.Parts;

namespace Gallery;

/// <summary>Sliders, text fields and other controls, and a line with their last event.</summary>
public static class ControlsScene
{
    public static SceneObject Build()
    {
        var told = Tirro.UI.Parts.Label("Try something.", "Body 1", "text-primary");
        // The button's callback captures this counter, so it lasts between pushes and starts at
        // zero with each Build.
        var clicks = 0;
        return new("Controls")
        {
            new Canvas(), PageFrame.Background(), new SceneObject("Told") { At(20, 24, 372, 60), told },
            Button("Push", 96, () => told.Text = $"Pushed {++clicks} times."),
            Sliders.Build(
                0.4f, value => told.Text = $"The slider is at {value:0.00}.", At(20, 180, 372, Sliders.Height)),
            Segments.Build(
                ["Auto", "Chromatic", "By ear"], 0, place => told.Text = $"Number {place + 1} is on.",
                At(20, 250, 372, 44)),
            Fields.Search("Songs, artists, chords", Tell, At(20, 320, 372, Fields.Height)),
            Fields.Text("A number", Tell, At(20, 384, 372, Fields.Height), FieldContent.Integer),
            new SceneObject("Form")
            {
                At(20, 448, 372, 200), new VerticalGroup { Spacing = 16, ForceExpand = (true, false) },
                new FormField("Address", "name@example.com", "mail") { IsValid = true }.Object,
                new FormField("Password", icon: "lock", content: FieldContent.Password)
                {
                    Problem = "Oops, your email or password was incorrect.",
                }.Object,
            },
        };

        // Shared by both input fields, so the label doesn't tell which one was typed in. The
        // segments, by contrast, count from 0 and are reported one higher.
        void Tell(string text) => told.Text = $"Typed: {text}";
    }
}
