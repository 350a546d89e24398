using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The name of the lesson and the way back: above an upright video, and on a wide one.</summary>
internal sealed class LessonTitles
{
    private readonly TextLabel _upright =
        Parts.Label("", "Title 1", "text-primary", HorizontalAlignment.Center);

    private readonly TextLabel _wide = Parts.Label("", "Title 1", "white/default");

    private readonly TextLabel _uprightNote = Parts.Label("", "Caption 2", null, HorizontalAlignment.Center),
        _wideNote = Parts.Label("", "Caption 2", "white/default");

    /// <param name="wide">Its place on a wide video.</param>
    /// <param name="low">The same in a low window.</param>
    public LessonTitles(Action back, RectNode wide, RectNode low)
    {
        (_upright.Shows, _upright.Wrap, _wide.Wrap) = (TextOverflow.Ellipsis, false, false);
        Object = new("Titles")
        {
            RectNode.Fill(),
            new SceneObject("Upright")
            {
                Place.Top(PageFrame.TitleHeight), new DisableOnLandscape(),
                Lines(_upright, _uprightNote).With(Place.Inside(56, 0, 56, 0)),
                Buttons.Icon("back", back, Place.Left(8, Buttons.IconSize, Buttons.IconSize), "text-primary"),
            },
            new SceneObject("Wide")
            {
                wide, Screens.Low(wide, low), new DisableOnPortrait(),
                new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("player-ground") },
                new HorizontalGroup { Padding = new(4, 0, 24, 0), Alignment = new(0, 0.5f), Spacing = 4 },
                new SizeToContent { Horizontal = Fit.Preferred },
                Buttons.Icon("back", back, Place.Left(4, Buttons.IconSize, Buttons.IconSize), "white/default"),
                Lines(_wide, _wideNote),
            },
        };
    }

    public SceneObject Object { get; }

    public string Text { set => _upright.Text = _wide.Text = value; }

    /// <summary>Below the name, in small letters.</summary>
    public string Note
    {
        set
        {
            foreach (var note in new[] { _uprightNote, _wideNote })
                (note.Text, note.Object.Active) = (value, value.Length > 0);
        }
    }

    private static SceneObject Lines(TextLabel title, TextLabel note) => new("Title")
    {
        new VerticalGroup { Alignment = new(0, 0.5f), ForceExpand = (true, false) },
        new SceneObject("Name") { title }, new SceneObject("Note", active: false) { note },
    };
}
