using Kit = Tirro.UI.Parts;

namespace Gallery;

/// <summary>The parts of the interface kit on a page.</summary>
public static class KitScene
{
    public static SceneObject Build()
    {
        Dictionary<string, bool> set = new() { ["chord-grid"] = true, ["headphones"] = true, ["bell"] = true };
        return new("Kit")
        {
            new Canvas(), PageFrame.Background(), PageFrame.TitleBar("Settings", Nothing),
            PageFrame.Column(PageFrame.TitleHeight, 24, 8,
                Learner(),
                Sections.Caption("Ukulele"),
                Rows.Card("Ukulele",
                    Rows.Link("ukulele", "Tuning", Nothing, Rows.Value("Standard GCEA")),
                    Switch("strumming-hand", "Left-handed"), Switch("chord-grid", "Richer chords")),
                Sections.Caption("Listening"),
                Rows.Card("Listening",
                    Rows.Link("microphone", "Microphone", Nothing, Rows.Value("Allowed")),
                    Switch("headphones", "I am wearing headphones")),
                Sections.Caption("Reminders"),
                Rows.Card("Reminders",
                    Switch("bell", "Notifications"),
                    Rows.Link("calendar", "Practice reminders", Nothing, Rows.Value("Tue, Thu, Sun")),
                    Switch("mail", "News by email")),
                Sections.Caption("More"),
                Rows.Card(
                    "More", Rows.Link("help", "Help and feedback", Nothing),
                    Rows.Link("log-out", "Sign out", Nothing))),
        };

        SceneObject Switch(string icon, string text) =>
            Rows.Switch(icon, text, () => set.GetValueOrDefault(icon), on => set[icon] = on);
    }

    private static SceneObject Learner() => Cards.Link("Noa", Nothing, 84).With(
        new SceneObject("Letter")
        {
            Anchored.Left(16, 56, 56), new RoundedImage { Radius = CornerRadius.Capsule, Gradient = Theme.Gradient("sunrise") },
            Kit.Text("N", "Heading 2", RectNode.Fill(), null, HorizontalAlignment.Center, VerticalAlignment.Middle),
        },
        Kit.Text("Noa", "Title 1", Anchored.TopLeft(86, 21, 200, 24)),
        Kit.Text("noa@example.com", "Caption 1", Anchored.TopLeft(86, 44, 200, 20)));

    private static void Nothing() { }
}
