/*
 * Builds the two steps of deleting an account as pages of a carousel in one panel, and moves
 * between them by route id. It deletes nothing itself: the password form and the last button call
 * the two actions given to the constructor. AccountPanels opens the steps, and lets the second one
 * open only after the password was accepted. The ways to keep the account all go through
 * QuitAccountDelete.
 */
using Orvo.UI.Visual;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>A step of deleting the account. Its id is the last part of its route.</summary>
public sealed record AccountDeletionPanel(string Id, SceneObject GameObject);

/// <summary>The two steps of deleting an account: the password, then a last confirmation.</summary>
public sealed class AccountDeletionBehaviour : Behaviour
{
    private readonly CarouselPaginator _carouselPaginator = new() { DeactivateOtherPages = true };
    private readonly ExternalUrlHandler _urlHandler = new();
    private readonly SimpleAnimator _simpleAnimator;

    internal AccountDeletionBehaviour(Action submitPassword, Action deleteAccount)
    {
        // The order matters here: the form takes the password field, the first step takes the
        // form, and the carousel takes the steps.
        Password = AccountForm.BuildPasswordField("Your password");
        Form = new("Continue", submitPassword, Password);
        // A step's position in this list is also its page in the carousel. In the last step the
        // primary button keeps the account, so that deleting takes the less prominent one.
        Panels =
        [
            new(AccountRoutes.DeleteAccount, BuildStep(
                "Delete your account?",
                "Your songs, stars, streak and diplomas go with it" +
                (AccountRoutes.AreAccountsOnServer ? ", on every computer" : "") + ". Nobody can bring them back.",
                Form.Object, Buttons.Tertiary("Keep my account", QuitAccountDelete),
                Buttons.Tertiary("What happens to my data?", OpenFaqLink))),
            new(AccountRoutes.DeleteReauthOK, BuildStep(
                "Delete it for good?", "This is the last question. After that, Tirro starts afresh here.",
                Buttons.Primary("Keep my account", QuitAccountDelete),
                Buttons.Tertiary("Delete it for good", deleteAccount))),
        ];
        Panel = new SceneObject("Deletion", active: false)
        {
            RectNode.Fill(), this, _urlHandler,
            new SceneObject("Carousel") { RectNode.Fill(), _carouselPaginator }
                .With(Panels.Select(static panel => panel.GameObject)),
        };
        _simpleAnimator = AccountRoutes.Animate(Panel);
    }

    public IReadOnlyList<AccountDeletionPanel> Panels { get; }

    /// <summary>Raised when the learner leaves without deleting the account.</summary>
    public SceneEvent OnAccountDeleteFlowEnded { get; } = new();

    /// <summary>The web page that explains what happens to the data.</summary>
    public string FaqLink { get; init; } = Deployment.DeletionHelpPage;

    /// <summary>
    /// AccountPanels empties this field each time it opens the first step, so an old password
    /// doesn't stay in it.
    /// </summary>
    internal FormField Password { get; }

    /// <summary>The form of the first step, with the password.</summary>
    internal AccountForm Form { get; }

    internal SceneObject Panel { get; }

    /// <summary>
    /// Opens the step with this id: the password is page 0 and the last confirmation page 1. An
    /// unknown id scrolls nowhere. Call it before anything else activates the panel, since an
    /// active panel is taken as already shown and doesn't appear with an animation.
    /// </summary>
    public void OpenPanel(string id)
    {
        if (!Panel.Active)
        {
            Panel.Active = true;
            // Appearing has to start from the hidden state, whatever the last animation has left.
            _simpleAnimator.DisappearImmediate();
            _simpleAnimator.Appear();
        }

        for (var i = 0; i < Panels.Count; i++)
        {
            if (Panels[i].Id == id)
                _carouselPaginator.ScrollTo(i);
        }
    }

    /// <summary>
    /// Leaves the flow from either step. The panel is deactivated only when its animation has
    /// ended, since it would vanish at once otherwise.
    /// </summary>
    public void QuitAccountDelete()
    {
        OnAccountDeleteFlowEnded.Raise();
        _simpleAnimator.Disappear(() => Panel.Active = false);
        AccountRoutes.FinishAt(AccountRoutes.Details);
    }

    public void OpenFaqLink() => _urlHandler.OpenUrl(FaqLink);

    private SceneObject BuildStep(string question, string text, params IEnumerable<SceneObject> answers)
    {
        var step = AccountRoutes.BuildPanel("Delete account", QuitAccountDelete, question, text, answers);
        // The surrounding panel and the carousel decide what is visible, so the step itself stays
        // active.
        step.Active = true;
        return step;
    }
}
