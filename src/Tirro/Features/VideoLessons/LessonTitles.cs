using Tirro.UI;

namespace Tirro.VideoLessons;

/// <summary>The lesson's title and the back button, above the video in portrait and on it on a wide screen.</summary>
internal sealed class LessonTitles
{
    /// <summary>The minimum font size of the note, which has one line.</summary>
    private const float MinNoteSize = 8;

    private readonly TextLabel _uprightTitle =
        Parts.Label("", "Title 1", "text-primary", HorizontalAlignment.Center);

    private readonly TextLabel _wideTitle = Parts.Label("", "Title 1", "white/default");

    private readonly TextLabel _uprightNote = Parts.Label("", "Caption 2", null, HorizontalAlignment.Center);
    private readonly TextLabel _wideNote = Parts.Label("", "Caption 2", "white/default");

    /// <param name="back">Called by the back button.</param>
    /// <param name="wide">The position on a wide screen.</param>
    /// <param name="low">The position in a low window.</param>
    /// <param name="note">The position of the note on a wide screen, beside the ukulele's neck in the video.</param>
    /// <param name="lowNote">The position of the note in a low window.</param>
    public LessonTitles(Action back, RectNode wide, RectNode low, RectNode note, RectNode lowNote)
    {
        _uprightTitle.OverflowMode = TextOverflow.Ellipsis;
        _uprightTitle.Wrap = false;
        _wideTitle.Wrap = false;
        _uprightNote.Wrap = false;
        _uprightNote.MinSize = MinNoteSize;
        Object = new("Titles")
        {
            RectNode.Fill(),
            new SceneObject("Upright")
            {
                Anchored.Top(PageFrame.TitleHeight), new DisableOnLandscape(),
                new SceneObject("Title")
                {
                    Anchored.Inside(56, 0, 56, 0),
                    new VerticalGroup { Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                    new SceneObject("Name") { _uprightTitle }, new SceneObject("Note", active: false) { _uprightNote },
                },
                Buttons.Back(back, Anchored.Left(8, Buttons.IconSize, Buttons.IconSize)),
            },
            new SceneObject("Wide")
            {
                wide, Responsive.ForPhoneLandscape(wide, low), new DisableOnPortrait(),
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("player-ground") },
                new HorizontalGroup { Padding = new(4, 0, 24, 0), Alignment = new(0, 0.5f), Spacing = 4 },
                new SizeToContent { Horizontal = Fit.Preferred },
                Buttons.Back(
                    back, Anchored.Left(4, Buttons.IconSize, Buttons.IconSize), colour: "white/default"),
                new SceneObject("Title") { _wideTitle },
            },
            new SceneObject("Wide note")
            {
                RectNode.Fill(), new DisableOnPortrait(), BuildNoteBox(_wideNote, note, lowNote),
            },
        };
    }

    public SceneObject Object { get; }

    public string Text { set => _uprightTitle.Text = _wideTitle.Text = value; }

    /// <summary>The text below the title; hidden if it is empty.</summary>
    public string Note
    {
        set
        {
            _uprightNote.Text = _wideNote.Text = value;
            _uprightNote.Object.Active = _wideNote.Object.Parent!.Active = value.Length > 0;
        }
    }

    private static SceneObject BuildNoteBox(TextLabel note, RectNode rect, RectNode lowRect) =>
        new("Note", active: false)
        {
            rect, Responsive.ForPhoneLandscape(rect, lowRect),
            new RoundedImage { Radius = 14, Colour = Theme.Colour("player-ground") },
            new VerticalGroup { Padding = new(14, 8), ForceExpand = (true, false) },
            new SizeToContent { Vertical = Fit.Preferred }, new SceneObject("Words") { note },
        };
}
