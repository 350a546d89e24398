using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>The versions in which a song can be heard, and the switch to choose one.</summary>
internal static class VersionSwitch
{
    private const float Inset = 4;

    private static readonly (SongStreamVersion Version, string Name, string Info)[] Versions =
    [
        (SongStreamVersion.BandFull, "Band", "The whole band with its tune"),
        (SongStreamVersion.BandNoVocals, "No tune", "The band leaves you the tune"),
        (SongStreamVersion.PracticeFull, "Practice", "Everything plain and clear"),
        (SongStreamVersion.PracticeNoGuitars, "No guitar", "The guitar leaves you its place"),
        (SongStreamVersion.PracticeNoUkukeles, "No ukulele", "The ukulele is yours"),
        (SongStreamVersion.Metronome, "Click", "Only the beat"),
    ];

    /// <summary>Builds the switch, with a line below it that explains the chosen version.</summary>
    public static MultiToggleGroup Build(Action<SongStreamVersion> onChanged)
    {
        RectNode highlightRect = new() { AnchorMin = new(0.5f, 0), AnchorMax = new(0.5f, 1) };
        MultiToggleGroup? group = null;
        ToggleItem[] items =
            [.. Versions.Select(version => BuildItem(version.Version, version.Name, version.Info, Choose, IsChosen))];
        group = new() { ButtonItemsDefinitions = items, Background = highlightRect };
        group.OnStateChanged.AddListener(version => onChanged((SongStreamVersion)version));
        // The explanation stands below the switch. Phones in landscape have no space for it.
        var infoRect = Anchored.Bottom(18, -24);
        var hidden = Anchored.Hidden();
        // The parts refer to the object that contains them, so no variable has to keep it.
        _ = new SceneObject("Versions")
        {
            group,
            new SceneObject("Switch")
            {
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("surface-sunken") },
                new SceneObject("Inner area")
                {
                    RectNode.Fill(Inset),
                    new SceneObject("Chosen")
                    {
                        highlightRect,
                        new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("1") },
                    },
                    new SceneObject("Items") { new HorizontalGroup { ForceExpand = (true, true) } }
                        .With(items.Select(static item => item.RectTransform.Object)),
                },
            },
            new SceneObject("Info")
            {
                infoRect, Responsive.Layouts(infoRect, hidden, infoRect), new SongTypeTooltip(),
                Parts.Label("", "Caption 1", align: HorizontalAlignment.Center),
            },
        };
        return group;

        void Choose(SongStreamVersion version) => group?.SetState(version);

        bool IsChosen(SongStreamVersion version) => group?.State == version;
    }

    private static ToggleItem BuildItem(
        SongStreamVersion version, string name, string info, Action<SongStreamVersion> onChosen,
        Func<SongStreamVersion, bool> isChosen)
    {
        Group active = new() { IsHitTestVisible = false, Alpha = 0 };
        Group inactive = new() { IsHitTestVisible = false };
        VersionButton button = new(() => isChosen(version)) { Clicked = { () => onChosen(version) } };
        var rect = RectNode.Fill();
        _ = new SceneObject(name)
        {
            // Without a preferred width, all of them get the same width.
            rect, new LayoutElement { Preferred = Vector2.Zero }, new Touchable(),
            button, new FocusRing(),
            BuildNameLabel(name, active, "text-primary"), BuildNameLabel(name, inactive, "text-secondary"),
        };
        return new(version, info) { Active = active, Inactive = inactive, RectTransform = rect };
    }

    private static SceneObject BuildNameLabel(string name, Group group, string colour) => new("Name")
    {
        group, Parts.Label(name, "Button 2", colour, HorizontalAlignment.Center, VerticalAlignment.Middle),
    };

    /// <summary>Leaves the keys to the page while its version is chosen, so that Space pauses the song.</summary>
    private sealed class VersionButton(Func<bool> isChosen) : Button
    {
        public override bool KeyPressed(KeyPress key) => !isChosen() && base.KeyPressed(key);
    }
}
