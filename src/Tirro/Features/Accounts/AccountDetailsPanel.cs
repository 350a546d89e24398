/*
 * Lays out the account's page: the learner's card, a request to confirm the email, and rows that
 * change the name, email or password, log out or delete the account. The rows only open routes or
 * sheets, or call the page's content; nothing is changed here. On waking, the panel waits for the
 * cloud, keeps its accounts, and runs Show now and after each change of their state. The card at
 * the top keeps itself up to date.
 */
using Backend;
using Modules.Init;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The panel with the account's details, and links to change them.</summary>
public sealed class AccountDetailsPanel : LifecycleBehaviour
{
    private readonly TextLabel _name = BuildValue();
    private readonly TextLabel _email = BuildValue();
    private readonly SceneObject _confirmation;
    /// <summary>
    /// Null until the cloud has arrived. The namespace is written out because plain Accounts would
    /// mean Tirro.Accounts here.
    /// </summary>
    private Backend.Accounts? _accounts;

    internal AccountDetailsPanel(AccountsPageViewContent content)
    {
        AccountVerifier verifier = new()
        {
            AuthController = AuthenticationController.Instance,
            OnVerifiedUser =
            {
                static () =>
                {
                    // Without a server there is no inbox to point to: AccountNotices shows the
                    // mail in a popup instead.
                    if (AccountRoutes.AreAccountsOnServer)
                        ToastManager.Show("Check your inbox", position: ToastPosition.Bottom);
                },
            },
        };
        _confirmation = BuildConfirmation(verifier);
        // Built ahead of the layout so that its icon and label can be coloured as a warning. A row
        // that lacks one of them is left as it is.
        var delete = Rows.Link("trash", "Delete account", content.OnStartAccountDelete);
        delete.GetBelow<Icon>()?.Colour = Theme.Colour("text-error");
        delete.GetBelow<TextLabel>()?.Colour = Theme.Colour("text-error");
        // Held in a variable because two places need the same object: the card that contains the
        // row, and the modifier that shows it only to learners who log in by email.
        var password = Rows.Link(
            "lock", "Change password", static () => AccountRoutes.Open(AccountRoutes.ChangePassword));
        Panel = new("Details", active: false)
        {
            RectNode.Fill(), this,
            new UIVisibilityFBAuthProviderModifier
            {
                VisibleToProviders = FBAuthProviders.Email, GameObjects = [password],
            }, PageFrame.TitleBar("Account", content.OnClose),
            PageFrame.Column(PageFrame.TitleHeight, 24, 8,
                AccountCard.BuildWithoutLink(), _confirmation,
                Sections.Caption("Your details"), Rows.Card("Your details",
                    Rows.Link("user", "Name", DisplayNameSheet.Ask, _name),
                    Rows.Link("mail", "Change email", content.OnStartChangeEmail, _email), password),
                Sections.Caption("This device"), Rows.Card("This device",
                    Rows.Link("log-out", "Log out", content.OnLogOut)),
                Sections.Caption("Leaving"), Rows.Card("Leaving", delete)),
        };
    }

    internal SceneObject Panel { get; }

    protected override void WakeStep()
    {
        base.WakeStep();
        ServiceManager.Get<Cloud>().Then(cloud =>
        {
            _accounts = cloud.Accounts;
            // The event reports only later changes, so Show is also called once directly for the
            // present state. The subscription ends with this object; otherwise the accounts would
            // go on calling a destroyed panel.
            SubscribeUntilDestroy(() => _accounts.StateChanged += Show, () => _accounts.StateChanged -= Show);
            Show();
        });
    }

    /// <summary>
    /// Builds a value that stays on one line and is cut with an ellipsis, so a long email can't
    /// make its row grow. Tags are off because learners write these texts.
    /// </summary>
    private static TextLabel BuildValue()
    {
        var value = Rows.Value();
        value.OverflowMode = TextOverflow.Ellipsis;
        value.Wrap = false;
        value.WithTags = false;
        return value;
    }

    /// <summary>
    /// Starts inactive, so that a learner whose address is already confirmed doesn't see the
    /// question before the account is known. The verifier sits in the same object as the button
    /// that calls it.
    /// </summary>
    private static SceneObject BuildConfirmation(AccountVerifier verifier) => new("Confirm", active: false)
    {
        new RoundedImage
        {
            Radius = Cards.Radius, Colour = Theme.Colour("yellow/50"), Border = 2,
            BorderColour = Theme.Colour("accent1"),
        },
        new HorizontalGroup { Padding = new(16), Spacing = 16, Alignment = new(0, 1) }, verifier,
        new SceneObject("Tile")
        {
            new LayoutElement { Min = new(40), Preferred = new(40) },
            new RoundedImage { Radius = 12, Colour = Theme.Colour("yellow/100") },
            Parts.Icon("mail", Anchored.Middle(24, 24), "yellow/700"),
        },
        new SceneObject("Words")
        {
            new LayoutElement { Flexible = new(1, -1) }, new VerticalGroup { Spacing = 12, Alignment = new(0, 1) },
            new SceneObject("Question")
            {
                new VerticalGroup { Spacing = 2, Alignment = new(0, 1) },
                new SceneObject("Title") { Parts.Label("Confirm your email", "Title 2") },
                new SceneObject("Why")
                {
                    Parts.Label("Then you can always get back in, even without the password.", "Body 2"),
                },
            },
            Buttons.Primary("Send me the link", verifier.VerifyEmail, Anchored.Middle(200, Buttons.CardHeight)),
        },
    };

    /// <summary>
    /// Copies the current user into the rows. Without a user the old values stay, and AccountPanels
    /// is what leads away from the panel. A missing name gives an empty value here, where the card
    /// says "Your account".
    /// </summary>
    private void Show()
    {
        if (_accounts?.CurrentUser is not { } user)
            return;
        _name.Text = user.DisplayName ?? "";
        _email.Text = user.Email ?? "";
        // Set in both directions, so the request disappears as soon as the address is confirmed
        // and returns if a user with an unconfirmed one follows.
        _confirmation.Active = !user.IsEmailVerified;
    }
}
