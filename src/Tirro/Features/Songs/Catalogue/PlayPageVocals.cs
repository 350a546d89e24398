using Tirro.Model;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The buttons with which the learner filters songs by vocals, with an explanation.</summary>
internal sealed class PlayPageVocals
{
    private const string WithVocals =
        "Shows only songs that have a vocal track. You can still toggle it on or off while you play.";

    private const string WithoutVocals = "Shows only instrumental songs that don't include a vocal track.";

    private const float TipHeight = 46;

    /// <summary>How far the text of a heading is below the middle of its line.</summary>
    private const float HeadingTextOffset = 3;

    private readonly PlayPageViewContent _page;
    private readonly Dismissible _sheet;
    private readonly SceneObject _choice;

    /// <summary>The space that opens for the explanation.</summary>
    private readonly SceneObject _tooltipSpace =
        new("Tooltip space", active: false) { new LayoutElement { Preferred = new(-1, TipHeight) } };

    private Tooltip? _tip;

    public PlayPageVocals(PlayPageViewContent page, Dismissible sheet)
    {
        _page = page;
        _sheet = sheet;
        _choice = Segments.Build(
            ["All", "Vocals", "No vocals"], (int)page.PlayPage.VocalsMode,
            mode => page.SetVocalsMode((VocalsMode)mode), Anchored.Middle(372, 48), style: Segments.Style.Strong);
        var info = Anchored.Right(-8, 40, 40);
        info.Position -= new Vector2(0, HeadingTextOffset);
        Rows = [Sections.Heading("Vocals").With(Buttons.Icon("info", ShowTooltip, info)), _choice, _tooltipSpace];
    }

    public IReadOnlyList<SceneObject> Rows { get; }

    /// <summary>Shows the explanation, or hides it if it is open.</summary>
    private void ShowTooltip()
    {
        if (_tip is { Exists: true })
        {
            _tip.Hide();
            _tip = null;
            return;
        }

        _tooltipSpace.Active = true;
        Stage.Running.Layout.ForceUpdate(_sheet.Object);
        var corners = _choice.Rect.WorldCorners();
        _tip = Tooltip.Show(
            Tooltips.Build, _tooltipSpace,
            _page.PlayPage.VocalsMode == VocalsMode.NoVocalsOnly ? WithoutVocals : WithVocals,
            // The middle of the lower edge.
            (corners[0] + corners[3]) / 2);
        _tip.Object.Add(new SpaceCloser(_tooltipSpace));
    }

    /// <summary>Closes the space together with the explanation.</summary>
    private sealed class SpaceCloser(SceneObject space) : Component
    {
        protected override void DestroyStep() => space.Active = false;
    }
}
