using Orvo.UI.Visual;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Onboarding;

/// <summary>A page of the onboarding. It builds itself around the content of its template: the progress, a heading, and
/// the buttons below.</summary>
public sealed class OnboardingPage : Component
{
    public const float FooterHeight = 132;

    /// <summary>The height of the footer with only the main button.</summary>
    public const float CompactFooterHeight = Buttons.Height + 16;

    public const float AnswerGap = 12;

    private const float PictureSize = 160;

    private OnboardingWithPermissions? _onboarding;
    private SceneObject? _resumeButton;

    public string Title { get; set; } = "";

    /// <summary>The text below the title.</summary>
    public string Words { get; set; } = "";

    /// <summary>The icon of a page that explains something. Pages with a question have none.</summary>
    public string Icon { get; set; } = "";

    /// <summary>The number of this step, from 1. Hidden if <see cref="Steps"/> is 0.</summary>
    public int Step { get; set; }

    /// <summary>The number of steps of the whole onboarding.</summary>
    public int Steps { get; set; }

    /// <summary>The name of the page to which the back button leads.</summary>
    public string Back { get; set; } = "";

    /// <summary>The text of the main button; empty if choosing an answer continues.</summary>
    public string Continue { get; set; } = "Continue";

    /// <summary>The text of the button that skips the question; empty for none.</summary>
    public string Skip { get; set; } = "";

    /// <summary>The text of the button to log in, for learners who already have an account; empty for none.</summary>
    public string LogIn { get; set; } = "";

    protected override void WakeStep()
    {
        _onboarding = Object.GetAbove<OnboardingWithPermissions>();
        var hasIcon = Icon.Length > 0;
        var content = new SceneObject("Content")
        {
            new VerticalGroup { Spacing = AnswerGap, ForceExpand = (true, false) }, new FocusRow { IsColumn = true },
        }.With([.. Object.Children]);
        var heading = BuildHeading(hasIcon);
        var column = PageFrame.Column(PageFrame.TitleHeight, FooterHeight + 8, 0, heading, content);
        var otherButtons = BuildOtherButtons();
        var footer = BuildFooter().With(otherButtons);
        OnboardingLayout layout = new(
            column.GetOrAdd<ScrollView>().Content.Object, footer, otherButtons, heading, content);
        // In this order, the Tab key goes from the answers to the buttons, and to the back button last.
        Object.With(PageFrame.Background(), new("Frame")
        {
            RectNode.Fill(), new BackButton { OnBackButton = { StepBack } }, layout, column, footer, BuildHeader(),
        });
    }

    /// <summary>Shows a button to continue if the learner returns to a question that was already answered.</summary>
    protected override void EnableStep() =>
        _resumeButton?.Active = Object.Get<OnboardingStep>()?.SelectedValues.Count > 0;

    private SceneObject BuildHeading(bool hasIcon)
    {
        var align = hasIcon ? HorizontalAlignment.Center : HorizontalAlignment.Left;
        SceneObject heading = new("Heading")
        {
            new VerticalGroup { Padding = new(0, hasIcon ? 72 : 16, 0, 28), Spacing = 8, ForceExpand = (true, false) },
        };
        if (hasIcon)
            heading.Add(BuildPicture());
        heading.Add(new SceneObject("Title") { Parts.Label(Title, "Heading 1", align: align) });
        heading.Add(new SceneObject("Words") { Parts.Label(Words, "Body 1", align: align) });
        return heading;
    }

    /// <summary>Builds the page's icon in a medal.</summary>
    private SceneObject BuildPicture() => new("Picture")
    {
        new LayoutElement { Preferred = new(-1, PictureSize + 32) },
        Pictures.Medal(Anchored.Middle(PictureSize, PictureSize, 0, 16), Icon, "streak gradient"),
    };

    private SceneObject BuildHeader()
    {
        SceneObject header = new("Header")
        {
            Anchored.Top(PageFrame.TitleHeight), new RoundedImage { Colour = Theme.Colour("surface-page") },
            new HorizontalGroup { Spacing = 10, Alignment = new(0, 0.5f) }, new ReadingWidth { Top = 0 },
        };
        if (Back.Length > 0)
        {
            header.Add(new SceneObject("Back")
            {
                new LayoutElement { Preferred = new(30, Buttons.IconSize) },
                Buttons.Back(GoBack, Anchored.Left(-13, Buttons.IconSize, Buttons.IconSize)),
            });
        }

        if (Steps == 0)
            return header;
        LayoutElement progressLayout = new() { Preferred = new(-1, 6), Flexible = new(1, 0) };
        return header.With(Progress.Steps(new(), Step, Steps).With(progressLayout));
    }

    private SceneObject BuildFooter()
    {
        var step = Object.Get<OnboardingStep>();
        step?.OnDone.AddListener(GoForward);
        step?.OnRestored.AddListener(EnableStep);
        SceneObject footer = new("Footer")
        {
            Anchored.Bottom(FooterHeight), new RoundedImage { Colour = Theme.Colour("surface-page") },
            new VerticalGroup { Spacing = 4, ForceExpand = (true, false) }, new ReadingWidth { Top = 8 },
            PageFrame.BottomFade(), new PageFooter(),
        };
        if (Continue.Length > 0)
        {
            var button = Buttons.Primary(Continue, step is null ? GoForward : step.SetOnboardingStepsComplete);
            footer.Add(button);
            if (step is not null && button.Get<SimpleButton>() is { } next)
            {
                step.ContinueButton = next;
                next.Disabled = step.MinimumSelectionAmount > 0;
            }
        }
        else if (step is not null)
        {
            _resumeButton = Buttons.Primary("Continue", GoForward);
            footer.Add(_resumeButton);
        }

        return footer;
    }

    private SceneObject BuildOtherButtons()
    {
        SceneObject otherButtons = new("Other buttons", active: Skip.Length + LogIn.Length > 0)
        {
            new VerticalGroup { Spacing = 4, ForceExpand = (true, false) },
        };
        if (Skip.Length > 0)
        {
            otherButtons.Add(Buttons.Tertiary(Skip, () =>
            {
                Object.Get<OnboardingStep>()?.Skip();
                GoForward();
            }));
        }

        if (LogIn.Length > 0)
            otherButtons.Add(Buttons.Tertiary(LogIn, OpenAccount));
        return otherButtons;
    }

    /// <summary>Ends the onboarding, so that the learner can log in. Their account contains the answers.</summary>
    private void OpenAccount() => _onboarding?.OnDismiss.Raise(OnboardingLauncher.HasAccountAnswer);

    private void StepBack()
    {
        if (!FullScreen.TryLeaveByEscape() && Back.Length > 0)
            GoBack();
    }

    private void GoBack()
    {
        if (Group.AllowsInteraction(Object))
            _onboarding?.GoToPage(Back);
    }

    private void GoForward() => _onboarding?.NextPage();
}
