using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The name of the lesson and the way back: above an upright video, and on a wide one.</summary>
internal sealed class LessonTitles
{
    private readonly TextLabel _upright =
        Parts.Label("", "Title 1", "text-primary", HorizontalAlignment.Center, VerticalAlignment.Middle);

    private readonly TextLabel _wide = Parts.Label("", "Title 1", "white/default", vertical: VerticalAlignment.Middle);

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
                new SceneObject("Title") { Place.Inside(56, 0, 56, 0), _upright },
                Buttons.Icon("back", back, Place.Left(8, Buttons.IconSize, Buttons.IconSize), "text-primary"),
            },
            new SceneObject("Wide")
            {
                wide, Screens.Low(wide, low), new DisableOnPortrait(),
                new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("player-ground") },
                new HorizontalGroup { Padding = new(4, 0, 24, 0), Alignment = new(0, 0.5f), Spacing = 4 },
                new SizeToContent { Horizontal = Fit.Preferred },
                Buttons.Icon("back", back, Place.Left(4, Buttons.IconSize, Buttons.IconSize), "white/default"),
                new SceneObject("Title") { _wide },
            },
        };
    }

    public SceneObject Object { get; }

    public string Text { set => _upright.Text = _wide.Text = value; }
}
