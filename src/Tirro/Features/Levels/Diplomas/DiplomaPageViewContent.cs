/*
 * Leads the learner from a diploma's checklist through a form for name and email to the
 * certificate, or tells which modules are still to be finished. Each model update clears the page,
 * and ShowFirstStep then picks the step from the claims and the unit's progress. The steps replace
 * each other in _stepContainer by way of ShowStep, which also clears _isAfterChecklist. Claiming
 * first asks the ProgressionManager, then records the claim, and at last shows the certificate
 * with the recorded date.
 */
using Modules.Audio;
using Modules.Init;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The page on which the learner claims a diploma, in three steps: skills, name and certificate.</summary>
internal sealed class DiplomaPageViewContent : DiplomaPageLink.Content, IBackHandler
{
    /// <summary>
    /// Asks for at least one character that isn't white space: " Ana" passes, three spaces don't.
    /// </summary>
    private const string NamePattern = @"\s*\S.*";
    private const int MaxNameLength = 60;

    private readonly SceneObject _stepContainer = new("Step") { RectNode.Fill() };
    private readonly RoundedImage _background = new() { Colour = Theme.Colour("surface-page") };

    /// <summary>Whether the learner has just completed the checklist, so that Back leads there.</summary>
    private bool _isAfterChecklist;

    // The new object becomes this component's Object.
    public DiplomaPageViewContent() => _ = new SceneObject("Content")
    {
        RectNode.Fill(), this, new SceneObject("Ground") { RectNode.Fill(), _background }, _stepContainer,
        Buttons.Back(ExitView, icon: "close"),
    };

    private static IAssocable<string, DiplomaEvent> Claims => Progression.ProgressionData.Value.DiplomasEvents;

    public static void ExitView() => RouterSingleton.GoBack();

    /// <summary>
    /// Goes from the form back to the checklist and returns true; in other steps it returns false
    /// and changes nothing. The checklist is built anew, so its ticks are gone, and it comes
    /// without the sound and the confetti of ShowFirstStep.
    /// </summary>
    public bool StepBack()
    {
        if (!_isAfterChecklist || Value.SelectedDiplomaConfig is not { } diploma)
            return false;
        ShowChecklist(diploma);
        return true;
    }

    /// <summary>
    /// An update without a diploma, as while the lessons are loading, leaves the step empty.
    /// </summary>
    protected override void ModelDidUpdate(DiplomaPageViewModel newValue)
    {
        base.ModelDidUpdate(newValue);
        _isAfterChecklist = false;
        _stepContainer.DestroyChildren();
        if (newValue.SelectedDiplomaConfig is { } diploma)
            ShowFirstStep(diploma, newValue.DirectToClaimPage);
    }

    private void ShowFirstStep(Diploma diploma, bool isClaiming)
    {
        _background.Gradient = new(Theme.Colour("surface-" + diploma.UnitId), Theme.Colour("surface-page"));
        var isClaimed = Claims.ContainsKey(diploma.Id);
        // A claimed diploma stays open even if its unit doesn't count as completed. The URL's wish
        // to skip the checklist is granted just after an earlier claim; without one, the learner
        // gets the checklist first.
        if (!isClaimed && !UnitProgressState.ForDiploma(diploma).IsCompleted)
        {
            ShowLocked(diploma);
        }
        else if (isClaiming && isClaimed)
        {
            ShowCredentials(diploma);
        }
        else
        {
            ShowChecklist(diploma);
            SoundManager.Instance?.PlaySound("UnitComplete");
            ConfettiParticleHandler.FlyBehind(_stepContainer, diploma.ConfettiConfig);
        }
    }

    private void ShowStep(SceneObject step)
    {
        _isAfterChecklist = false;
        _stepContainer.DestroyChildren();
        _stepContainer.Add(step);
    }

    private void ShowLocked(Diploma diploma) => ShowStep(DiplomaSteps.Build(
        diploma, diploma.Name,
        $"Finish modules {diploma.BeginAt} to {diploma.UnlockedAt}, and this diploma is yours.", Sections.Spacer(),
        Buttons.Primary("Back to my progress",
            static () => RouterSingleton.ReplaceCurrentUrl("profile/", route: true))));

    private void ShowChecklist(Diploma diploma)
    {
        var next = Buttons.Primary("Continue", () => ContinueToCredentials(diploma))
            .With(DiplomaSteps.ScrollToButtonAndDots());
        // This has to be an array, because each toggle is used twice, by the listener and by its
        // card. A lazy sequence would make new toggles at each pass.
        Toggle[] boxes = [.. diploma.Checkboxes.Select(static _ => new Toggle())];
        foreach (var box in boxes)
            box.Changed.AddListener(_ => CheckCompleted());
        // Without boxes no change would ever activate the button, so it is active from the start.
        next.Active = boxes.Length == 0;
        ShowStep(DiplomaSteps.Build(diploma, FormatTitle(diploma), "Tick what you can do now.",
        [
            Sections.Spacer(), .. diploma.Checkboxes.Select((text, i) => DiplomaCheckBox.Setup(text, boxes[i])),
            Sections.Spacer(), BuildTip(diploma.TipText), FillViewHeight.FlexibleSpace(), next,
            DiplomaSteps.BuildDots(0),
        ]));

        // Taking a tick away hides the button again: with three boxes, two ticks leave it inactive
        // and the third activates it.
        void CheckCompleted() => next.Active = boxes.All(static box => box.IsOn);
    }

    private void ContinueToCredentials(Diploma diploma)
    {
        SceneData.OnDiplomaCheckboxesFilled.Raise(diploma.Id);
        ShowCredentials(diploma);
        // This has to follow ShowCredentials, whose call of ShowStep sets the flag to false.
        _isAfterChecklist = true;
    }

    private static string FormatTitle(Diploma diploma) => $"{diploma.Name} complete!".ToUpperInvariant();

    private static SceneObject BuildTip(string text) => new("Tip", active: text.Length > 0)
    {
        new RoundedImage { Radius = 18, Colour = Theme.Colour("blue/50") },
        new HorizontalGroup { Padding = new(18, 14), Spacing = 16, Alignment = new(0, 0.5f) },
        Parts.Icon("info", Anchored.Middle(20, 20), "blue/400")
            .With(new LayoutElement { Min = new(20), Preferred = new(20) }),
        new SceneObject("Text") { Parts.Label(text, "Body 2", "text-primary") },
    };

    private static SceneObject BuildNote(string text) => new(text)
    {
        new LayoutElement { Preferred = new(-1, 32) }, Parts.Icon("lock", Anchored.Left(2, 20, 20), "text-secondary"),
        Parts.Line(text, "Body 2", Anchored.Inside(32, 0, 0, 0)),
    };

    private void ShowCredentials(Diploma diploma)
    {
        // Both start as null because CheckValid, which is passed to both constructors, captures
        // them. It treats a field that is still null as invalid.
        ValidatedField? name = null, email = null;
        SceneObject claim = new("Claim")
        {
            new VerticalGroup { ForceExpand = (true, false) }, DiplomaSteps.ScrollToButtonAndDots(),
        };
        var missingText = Parts.Label("", "Body 2", "text-secondary", HorizontalAlignment.Center);
        SceneObject missing = new("Missing") { missingText };
        name = new("Your name", "As it should appear on the diploma", NamePattern, CheckValid, MaxNameLength);
        email = new("Your email", "name@example.com", Fields.EmailPattern, CheckValid);
        // The texts are read when the button is pressed, not when it is built. A diploma claimed
        // before takes the same path under another label.
        claim.Add(Buttons.Primary(
            Claims.ContainsKey(diploma.Id) ? "Show my diploma" : "Claim my diploma",
            () => OpenDiplomaClaimedCta(diploma, name.Text, email.Text), icon: "diploma"));
        ShowStep(DiplomaSteps.Build(
            diploma, FormatTitle(diploma), "Your name goes on the diploma, and you get a copy to print.",
            Sections.Spacer(), name.Object.With(new ValidatedField.FocusInvalidOnEnter(name, email)), Sections.Spacer(),
            email.Object,
            BuildNote("We keep it with your diploma."), FillViewHeight.FlexibleSpace(), missing, claim,
            DiplomaSteps.BuildDots(1)));
        FillFromLastClaim();

        // Names one shortcoming at a time, the name before the email. An empty message stands for
        // a valid form, so exactly one of the button and the message is active.
        void CheckValid()
        {
            if (name is not { IsValid: true })
            {
                missingText.Text = "Your name is still missing.";
            }
            else if (email is not { IsValid: true })
            {
                // Text is trimmed, so an email of mere spaces counts as missing, not as
                // incomplete.
                missingText.Text =
                    email?.Text is "" or null ? "Your email is still missing." : "Your email isn't whole yet.";
            }
            else
            {
                missingText.Text = "";
            }

            claim.Active = missingText.Text.Length == 0;
            missing.Active = !claim.Active;
        }

        void FillFromLastClaim()
        {
            var account = ServiceManager.GetInstance<IAuthenticatedUser>()?.Value;
            // A new diploma starts with the data of the latest one.
            var lastClaim = Claims.TryGetValue(diploma.Id, out var claimed) ? claimed
                : Claims.Values.MaxBy(static other => other.Date);
            // Takes the claim's value, the account's if that is null, or else an empty text. Name
            // and email fall back separately, so one may come from the claim and the other from
            // the account.
            name.Text = lastClaim?.claimedUserName ?? account?.DisplayName ?? "";
            email.Text = lastClaim?.claimedEmail ?? account?.Email ?? "";
        }
    }

    private void OpenDiplomaClaimedCta(Diploma diploma, string name, string email)
    {
        // A missing manager counts as a refusal, too. Nothing is recorded then, and the form stays
        // as it is.
        if (ProgressionManager.Instance?.GrantDiplomaRequest() != true)
        {
            ModalPopup.ShowOnPage(PopupFrame.Medal("medal"), "One after the other",
                "That was a lot of diplomas at once. The next one is ready in a minute.");
            return;
        }

        var date = ClaimDiploma(diploma, name, email);
        SoundManager.Instance?.PlaySound("DiplomaClaimed");
        ShowStep(new ClaimedDiploma(diploma, name, email, date,
            () => SceneData.OnDiplomaDownloaded.Raise(diploma.Id)).Object);
        ConfettiParticleHandler.FlyBehind(_stepContainer, diploma.ConfettiConfig with { Type = ConfettiType.Center });
    }

    /// <summary>Records the claim, and returns its local date. A diploma that was claimed before keeps its
    /// date.</summary>
    private DateTime ClaimDiploma(Diploma diploma, string name, string email)
    {
        var clock = Stage.Running.Clock;
        var date = Claims.TryGetValue(diploma.Id, out var claimed) ? claimed.Date : clock.UtcNow.UtcDateTime;
        Progression.GainDiploma(new()
        {
            diplomaId = diploma.Id, diplomaName = diploma.Name, Date = date,
            claimedUserName = name, claimedEmail = email,
            tuningType = CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning,
        });
        SceneData.OnDiplomaClaimed.Raise(diploma.Id);
        // A first claim at 23:30 UTC, in a zone two hours ahead, falls on the next day: 01:30
        // there is cut to that day's midnight.
        return TimeZoneInfo.ConvertTime(new DateTimeOffset(date), clock.Zone).Date;
    }
}
