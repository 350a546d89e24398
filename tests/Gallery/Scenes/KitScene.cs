namespace Gallery;

/// What pages are made of, on a page as they have it.
public static class KitScene
{
    public static SceneObject Build()
    {
        var (left, extended) = (false, true);
        return new("Kit")
        {
            new Canvas(), PageFrame.Ground(), PageFrame.TitleBar("Settings", static () => { }),
            PageFrame.Column(PageFrame.TitleHeight, 24, 8,
                Cards.Caption("Ukulele"),
                Rows.Card("Ukulele",
                    Rows.Leading("ukulele", "Tuning", static () => { }, Rows.Value("Standard GCEA")),
                    Rows.Switch("strumming-hand", "Left-handed", () => left, on => left = on),
                    Rows.Switch("chord-grid", "Extended chords in songs", () => extended, on => extended = on)),
                Cards.Caption("Buttons"),
                Buttons.Primary("Practise · 10 minutes", static () => { }), Buttons.Secondary("Later", static () => { }),
                Buttons.Quiet("See my calendar", static () => { })),
        };
    }
}
