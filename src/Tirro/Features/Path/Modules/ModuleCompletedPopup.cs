/*
 * Shows the card that appears when a module is finished, in an upright or a two-column shape.
 * OpenModuleCompletedPopup registers the popup data as pending and queues a builder; OpenPending
 * sends leftover entries down the same road. The builder parses the data, and the constructor
 * settles the unit and where the main button leads. Build then makes the frame and calls Fill,
 * which lays out everything and runs again whenever the orientation changes. Continue and Leave
 * both close the popup through the shared _dismissible before they navigate.
 */
using Modules.Audio;
using Tirro.Browser;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>Celebrates the last lesson of a module: what the learner can do now, and where it goes on.</summary>
internal sealed class ModuleCompletedPopup
{
    private const float Width = 360;
    private const float WideWidth = 760;

    /// <summary>The sides of a wide one.</summary>
    private const float WideGap = 2 * PopupFrame.Margin;

    private const float HeroHeight = 138;

    /// <summary>
    /// The key under which celebrations are stored and found again. Add and RemoveAll must use the
    /// same one, and entries stored under another name would not be found by OpenPending.
    /// </summary>
    private const string Kind = "module";

    private readonly CompletionPopupData _data;
    private readonly Dismissible _dismissible = new();

    /// <summary>Gives the colours.</summary>
    private readonly Diploma _unit;

    /// <summary>A page may name a unit that there isn't. Nothing is known of its lessons.</summary>
    private readonly bool _hasUnit;

    private ModuleCompletedPopup(CompletionPopupData data)
    {
        // If the module behind the link is done already, the footer and the button would point to
        // something old, so the link becomes the whole path. The empty footer makes Footer build
        // an inactive object.
        _data = IsDone(data.ContinueLink) ? data with
        {
            Footer = "",
            ContinueText = "Back to the path",
            ContinueLink = PathProgress.WholePath,
        } : data;
        // An unknown unit borrows the colours of the first diploma, but _hasUnit stays false, so
        // that Fill leaves out the progress of a unit the learner may have nothing to do with.
        var unit = ProgressionManager.Instance?.GetDiplomaConfig(data.DiplomaId);
        _unit = unit ?? Diploma.All[0];
        _hasUnit = unit is not null;
    }

    /// <summary>
    /// The data is kept as JSON text because OpenPending has to rebuild the popup from that alone.
    /// As the popup is built in a lambda, the constructor's check of the next module is made when
    /// the lambda runs, not when the popup is queued.
    /// </summary>
    public static void OpenModuleCompletedPopup(JsonNode popupData) =>
        NoticeQueue.PopupNow(PendingCelebrations.Add(Kind, popupData.ToJson(), () => SetupCompletionPopup(popupData)));

    /// <summary>The program may have ended before anybody had seen them.</summary>
    public static void OpenPending()
    {
        // The entries are taken out because opening each one registers it again.
        foreach (var popupData in PendingCelebrations.RemoveAll(Kind))
            OpenModuleCompletedPopup(JsonNode.Parse(popupData));
    }

    public static SceneObject SetupCompletionPopup(JsonNode popupData) =>
        new ModuleCompletedPopup(CompletionPopupData.ParsePopupData(popupData)).Build();

    /// <summary>Whoever has begun further on may know the next module already.</summary>
    private static bool IsDone(string module) =>
        ActivityAddress.Of(module).Collection is { } next && ActivityDataManager.Instance?.IsDone(next) == true;

    private SceneObject Build()
    {
        var popup = PopupFrame.Build("Module completed", null);
        popup.With(_dismissible).With(new RunAtStart(() => Celebrate(popup))).With(new RebuildOnOrientationChange(() => Fill(popup)));
        Fill(popup);
        return popup;
    }

    /// <summary>Once, however often the window changes its shape.</summary>
    private void Celebrate(SceneObject popup)
    {
        SoundManager.Instance?.PlaySound("ModuleComplete");
        popup.Add(ConfettiParticleHandler.AroundCard(_unit.ConfettiConfig));
    }

    /// <summary>
    /// Sets the contents anew for the current shape, so it must hold nothing that should happen
    /// only once; that belongs in Celebrate.
    /// </summary>
    private void Fill(SceneObject popup)
    {
        // A window that is low has what was achieved beside the ways onward.
        var isWide = LayoutManager.IsLandscape;
        // Built before the rest, since the number of buttons decides where the abilities go. With
        // the primary button alone the right column of a wide popup has room for them; with two or
        // three they stay under the title.
        var ways = BuildButtons();
        // On the side where there is more room.
        var isBelowTitle = !isWide || ways.Children.Count > 1;
        // The layout ignores the hero, so an empty element keeps its room: 138 + 18 = 156 upright,
        // and 138 - 20 = 118 in a wide popup, where the top padding adds 24.
        SceneObject[] achieved =
        [
            Space(isWide ? HeroHeight - 20 : HeroHeight + 18), PopupFrame.TitleAndText(_data.Title, _data.Body),
            .. isBelowTitle ? [Abilities()] : Array.Empty<SceneObject>(),
        ];
        SceneObject[] onward =
        [
            .. isBelowTitle ? Array.Empty<SceneObject>() : [Abilities()],
            .. _hasUnit ? [UnitProgress.Build(_unit)] : Array.Empty<SceneObject>(), Footer(), ways,
        ];
        popup.Refill(isWide
            ? [
                new SceneObject("Sides")
                {
                    new HorizontalGroup { Spacing = WideGap, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                    Column(achieved), Column(onward),
                },
            ]
            : [.. achieved, .. onward]);
        var card = popup.Rect;
        card.SizeDelta = card.SizeDelta with { X = isWide ? WideWidth : Width };
        if (popup.Get<VerticalGroup>() is { } column)
            column.Padding = column.Padding with { Top = isWide ? 24 : 0, Bottom = isWide ? 20 : 32 };
        popup.Add(Hero(isWide));
        var ground = isWide ? ModuleHero.Side(_unit, WideWidth / 2) : ModuleHero.Hill(_unit, Width);
        popup.Add(ground);
        // Added last, the ground would otherwise cover the text and the hero.
        ground.MoveToBack();
    }

    /// <summary>A page may ask for a picture that there isn't, which is no reason not to celebrate.</summary>
    private SceneObject Hero(bool isWide)
    {
        try
        {
            return Build(_data.ImageId);
        }
        catch (Exception error)
        {
            Log.Error($"Error while creating completion popup : {error.Message}");
            return Build(CompletionPopupData.UsualIcon);
        }

        // The arc spans 380 of the 760 in a wide popup, but the card's full width is passed too,
        // so that the mask rounds the corners of the card and not those of the arc's half.
        SceneObject Build(string icon) =>
            ModuleHero.Build(icon, _unit, HeroHeight, isWide ? WideWidth / 2 : Width, isWide ? WideWidth : Width);
    }

    /// <summary>
    /// One row for each bullet. The dot keeps its 24, and the text, which prefers no width but is
    /// flexible, takes what is left of the row.
    /// </summary>
    private SceneObject Abilities() => new SceneObject("Abilities")
    {
        new VerticalGroup { Spacing = 12, ForceExpand = (true, false) },
    }.With(_data.Bullets.Select(ability => new SceneObject("Ability")
    {
        new HorizontalGroup { Spacing = 12, Padding = new(8, 0), Alignment = new(0, 0.5f) },
        new SceneObject("Dot")
        {
            new LayoutElement { Preferred = new(24), Min = new(24) },
            new Ring { Thickness = 2, Colour = Theme.Colour(_unit.AccentColorKey) },
            new SceneObject("Inside")
            {
                Anchored.Middle(11, 11),
                new RoundedImage { Radius = CornerRadius.Capsule, Gradient = Theme.Gradient(_unit.ForegroundGradientKey) },
            },
        },
        new SceneObject("Text")
        {
            new LayoutElement { Preferred = new(0, -1), Flexible = new(1, -1) },
            Parts.Label(ability, "Title 3", "text-primary"),
        },
    }));

    private SceneObject Footer() => new("Footer", active: _data.Footer.Length > 0)
    {
        Parts.Label(_data.Footer, "Body 2", align: HorizontalAlignment.Center),
    };

    /// <summary>
    /// Fill counts the children of the result, so a further button here also changes where the
    /// abilities stand in a wide popup.
    /// </summary>
    private SceneObject BuildButtons()
    {
        SceneObject ways = new("Ways") { new VerticalGroup { Spacing = 10, ForceExpand = (true, false) } };
        ways.Add(Buttons.Primary(_data.ContinueText, Continue));
        if (_data.UsePracticeSessionsButton)
            ways.Add(Buttons.Secondary("Daily practice", () => Leave("home/"), icon: "practice"));
        if (_data.UsePlayLink)
        {
            ways.Add(Buttons.Tertiary(
                _data.TertiaryText, () => Leave(_data.TertiaryLink), Anchored.Middle(312, Buttons.CardHeight), "play"));
        }

        return ways;
    }

    /// <summary>The page of the next module takes the place of this one's, if the learner is there.</summary>
    private void Continue()
    {
        // On a module page the address is replaced, so that going back does not lead to the
        // finished module. From anywhere else it is pushed, and going back returns there.
        _dismissible.Dismiss("continue");
        if (RouterSingleton.CurrentUrl.StartsWith("learn/module", StringComparison.Ordinal))
            RouterSingleton.ReplaceCurrentUrl(_data.ContinueLink, route: true);
        else
            RouterSingleton.PushUrl(_data.ContinueLink);
    }

    private void Leave(string address)
    {
        _dismissible.Dismiss(address);
        RouterSingleton.PushUrl(address);
    }

    private static SceneObject Space(float height) =>
        new("Space") { new LayoutElement { Preferred = new(-1, height) } };

    /// <summary>
    /// Two columns and the gap fill the card except for one margin at each side: with a margin of M
    /// each is 380 - 2M wide, and twice that plus the gap of 2M makes 760 - 2M.
    /// </summary>
    private static SceneObject Column(IEnumerable<SceneObject> parts) => new SceneObject("Column")
    {
        new LayoutElement { Min = new((WideWidth - WideGap) / 2 - PopupFrame.Margin, -1) },
        new VerticalGroup { Spacing = 16, ForceExpand = (true, false) },
    }.With(parts);
}
