using Modules.Audio;
using Tirro.Levels;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>The popup for a completed module, with the skills that the learner has gained, and buttons that lead
/// on.</summary>
internal sealed class ModuleCompletedPopup
{
    private const float Width = 360;
    private const float WideWidth = 760;

    /// <summary>The gap between the two halves of a wide popup.</summary>
    private const float WideGap = 2 * PopupFrame.Margin;

    private const float HeroHeight = 138;

    private const string CelebrationKind = "module";

    private readonly CompletionPopupData _data;
    private readonly Dismissible _dismissible = new();

    /// <summary>The unit whose colours are used. If the page names an unknown unit, this is the first one.</summary>
    private readonly Diploma _unit;

    /// <summary>Whether the page names a known unit, whose progress is shown.</summary>
    private readonly bool _hasUnit;

    private ModuleCompletedPopup(CompletionPopupData data)
    {
        var isCourse = IsCourse(data.ModuleNumber);
        _data = isCourse || IsDone(data.ContinueLink) ? data with
        {
            Footer = "",
            ContinueText = "Back to the path",
            ContinueLink = PathProgress.WholePathUrl,
            // It leads to songs with the chords of all modules up to this one.
            UsePlayLink = data.UsePlayLink && !isCourse,
        } : data;
        var unit = ProgressionManager.Instance?.GetDiplomaConfig(data.DiplomaId);
        _unit = unit ?? Diploma.All[0];
        _hasUnit = unit is not null;
    }

    public static void OpenModuleCompletedPopup(JsonNode popupData) =>
        NoticeQueue.ShowPopupInBreak(
            PendingCelebrations.Add(CelebrationKind, popupData.ToJson(), () => SetupCompletionPopup(popupData)));

    /// <summary>Shows popups that weren't shown before the program ended.</summary>
    public static void OpenPending()
    {
        foreach (var popupData in PendingCelebrations.RemoveAll(CelebrationKind))
            OpenModuleCompletedPopup(JsonNode.Parse(popupData));
    }

    public static SceneObject SetupCompletionPopup(JsonNode popupData) =>
        new ModuleCompletedPopup(CompletionPopupData.ParsePopupData(popupData)).Build();

    /// <summary>Whether the learner has taken the module as a course, and doesn't know all modules before it.</summary>
    private static bool IsCourse(int moduleNumber) =>
        ActivityDataManager.Instance?.LearnedModules is { Count: > 0 } learned
        && !Enumerable.Range(1, moduleNumber).All(learned.Contains);

    /// <summary>Whether the module that a link leads to is completed. That is possible if the learner has skipped
    /// modules.</summary>
    private static bool IsDone(string link) =>
        ActivityUrl.Parse(link).Collection is { } next && ActivityDataManager.Instance?.IsModuleCompleted(next) == true;

    private SceneObject Build()
    {
        var popup = PopupFrame.Build("Module completed", null);
        popup.With(_dismissible).With(new RunAtStart(() => Celebrate(popup))).With(
            new RebuildOnOrientationChange(() => Fill(popup)));
        Fill(popup);
        return popup;
    }

    /// <summary>Plays the sound and the confetti, once for a popup.</summary>
    private void Celebrate(SceneObject popup)
    {
        SoundManager.Instance?.PlaySound("ModuleComplete");
        popup.Add(ConfettiParticleHandler.BuildAroundCard(_unit.ConfettiConfig));
    }

    private void Fill(SceneObject popup)
    {
        // A wide popup has two halves: what was achieved, and the buttons.
        var isWide = LayoutManager.IsLandscape;
        var buttons = BuildButtons();
        // In a wide popup with a single button, the skills fit above it.
        var areSkillsBelowTitle = !isWide || buttons.Children.Count > 1;
        SceneObject[] achieved =
        [
            BuildSpace(isWide ? HeroHeight - 4 : HeroHeight + 18), PopupFrame.TitleAndText(_data.Title, _data.Body),
            .. areSkillsBelowTitle ? [BuildSkills()] : Array.Empty<SceneObject>(),
        ];
        SceneObject[] continuation =
        [
            .. areSkillsBelowTitle ? Array.Empty<SceneObject>() : [BuildSkills()],
            .. _hasUnit ? [UnitProgressCard.Build(_unit)] : Array.Empty<SceneObject>(), BuildFooter(), buttons,
        ];
        popup.ReplaceChildren(isWide
            ? [
                new SceneObject("Sides")
                {
                    new HorizontalGroup { Spacing = WideGap, Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                    BuildColumn(achieved), BuildColumn(continuation),
                },
            ]
            : [.. achieved, .. continuation]);
        var card = popup.Rect;
        card.SizeDelta = card.SizeDelta with { X = isWide ? WideWidth : Width };
        if (popup.Get<VerticalGroup>() is { } column)
            column.Padding = column.Padding with { Top = isWide ? 24 : 0, Bottom = isWide || buttons.Children.Count > 1 ? 20 : 32 };
        popup.Add(BuildHero(isWide));
        var background = isWide ? ModuleHero.BuildSidePicture(_unit, WideWidth / 2)
            : ModuleHero.BuildHill(_unit, Width);
        popup.Add(background);
        background.MoveToBack();
    }

    /// <summary>Builds the upper part of the popup. If that fails, the default icon is used.</summary>
    private SceneObject BuildHero(bool isWide)
    {
        try
        {
            return Build(_data.ImageId);
        }
        catch (Exception error)
        {
            Log.Error($"Error while creating completion popup : {error.Message}");
            return Build(CompletionPopupData.DefaultIcon);
        }

        SceneObject Build(string icon) =>
            ModuleHero.Build(icon, _unit, HeroHeight, isWide ? WideWidth / 2 : Width, isWide ? WideWidth : Width);
    }

    private SceneObject BuildSkills() => new SceneObject("Abilities")
    {
        new VerticalGroup { Spacing = 12, ForceExpand = (true, false) },
    }.With(_data.Bullets.Select(skill => new SceneObject("Ability")
    {
        new HorizontalGroup { Spacing = 12, Padding = new(8, 0), Alignment = new(0, 0.5f) },
        new SceneObject("Dot")
        {
            new LayoutElement { Preferred = new(24), Min = new(24) },
            new Ring { Thickness = 2, Colour = Theme.Colour(_unit.AccentColorKey) },
            new SceneObject("Inside")
            {
                Anchored.Middle(11, 11),
                new RoundedImage
                {
                    Radius = CornerRadius.Capsule, Gradient = Theme.Gradient(_unit.ForegroundGradientKey),
                },
            },
        },
        new SceneObject("Text")
        {
            new LayoutElement { Preferred = new(0, -1), Flexible = new(1, -1) },
            Parts.Label(skill, "Title 3", "text-primary"),
        },
    }));

    private SceneObject BuildFooter() => new("Footer", active: _data.Footer.Length > 0)
    {
        Parts.Label(_data.Footer, "Body 2", align: HorizontalAlignment.Center),
    };

    private SceneObject BuildButtons()
    {
        SceneObject buttons = new("Buttons") { new VerticalGroup { Spacing = 10, ForceExpand = (true, false) } };
        buttons.Add(Buttons.Primary(_data.ContinueText, Continue));
        // After a course it may still be locked.
        if (_data.UsePracticeSessionsButton
            && ActivityDataManager.Instance is { } path
            && path.PracticeSessionsManager?.GetPracticeSessionsUnlocked(path.ContentVisitData.Value) != false)
        {
            buttons.Add(Buttons.Secondary("Daily practice", () => Leave("home/"), icon: "practice"));
        }

        if (_hasUnit && UnitProgressState.ForDiploma(_unit).IsCompleted
            && !Progression.ProgressionData.Value.DiplomasEvents.ContainsKey(_unit.Id))
        {
            buttons.Add(Buttons.Tertiary(
                "Your diploma is waiting", () => Leave("diploma/" + _unit.Id),
                Anchored.Middle(312, Buttons.CardHeight), "diploma"));
        }
        else if (_data.UsePlayLink)
        {
            buttons.Add(Buttons.Tertiary(
                _data.TertiaryText, () => Leave(_data.TertiaryLink), Anchored.Middle(312, Buttons.CardHeight), "play"));
        }

        return buttons;
    }

    /// <summary>Opens the next module. It replaces the page of this one in the history.</summary>
    private void Continue()
    {
        _dismissible.Dismiss("continue");
        if (RouterSingleton.CurrentUrl.StartsWith("learn/module", StringComparison.Ordinal))
            RouterSingleton.ReplaceCurrentUrl(_data.ContinueLink, route: true);
        else
            RouterSingleton.PushUrl(_data.ContinueLink);
    }

    private void Leave(string url)
    {
        _dismissible.Dismiss(url);
        RouterSingleton.PushUrl(url);
    }

    private static SceneObject BuildSpace(float height) =>
        new("Space") { new LayoutElement { Preferred = new(-1, height) } };

    private static SceneObject BuildColumn(IEnumerable<SceneObject> parts) => new SceneObject("Column")
    {
        new LayoutElement { Min = new((WideWidth - WideGap) / 2 - PopupFrame.Margin, -1) },
        new VerticalGroup { Spacing = 16, ForceExpand = (true, false) },
    }.With(parts);
}
