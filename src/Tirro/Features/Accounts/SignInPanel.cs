/*
 * Builds one page that serves as both log-in and sign-up, with a single form whose fields outlive
 * the switch. Show sets the mode, and with it the selected tab, the texts and the password link. A
 * click on a tab only replaces the route, and submitting or choosing a provider is handed to the
 * content object, which can read the entries through Email and Password.
 */
using Orvo.UI.Visual;
using Ostra.Cloud.Firebase;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>The panel for logging in and signing up. Both share their fields, so the text stays when the learner
/// switches.</summary>
internal sealed class SignInPanel
{
    private const float MedalSize = 104;

    /// <summary>
    /// The order must match the tab labels and the index set in Show: 0 is log-in, 1 is sign-up.
    /// </summary>
    private static readonly string[] TabSteps = [AccountRoutes.LoginEmail, AccountRoutes.SignupEmail];

    private readonly AccountsPageViewContent _content;
    private readonly TextLabel _title = Parts.Label("", "Heading 1", align: HorizontalAlignment.Center);
    private readonly TextLabel _text = Parts.Label("", "Body 1", align: HorizontalAlignment.Center);
    private readonly SceneObject _segments;
    private readonly SceneObject _forgotPasswordLink;
    private readonly FormField _email = AccountForm.BuildEmailField();
    private readonly FormField _password;
    private bool _isSignUp;

    public SignInPanel(AccountsPageViewContent content)
    {
        _content = content;
        _forgotPasswordLink = Buttons.Link(
            "Forgot password?", static () => AccountRoutes.Open(AccountRoutes.ForgotPassword),
            Anchored.Right(0, 160, 32));
        _password = AccountForm.BuildPasswordField(link: _forgotPasswordLink);
        // Restores the email address after a visit to another page.
        _email.Input.Text = AuthenticationController.Instance.Username ?? "";
        // Added after the address is restored, so that filling the field here isn't reported as a
        // change.
        _email.Input.Changed.AddListener(content.SetUsername);
        Form = new("", Submit, _email, _password);
        var medal = Anchored.Middle(MedalSize, MedalSize);
        _segments = Segments.Build(["Log in", "Sign up"], 0, SelectTab);
        var form = PageFrame.Column(new ReadingWidth { Top = 40, Bottom = 32 }, 0, 12,
        [
            new SceneObject("Picture")
            {
                // The row prefers 104 + 8 = 112 units of height. On a phone in landscape it
                // shrinks to 0 and the medal is hidden, which leaves the room to the form.
                new LayoutElement { Preferred = new(-1, MedalSize + 8) },
                Responsive.HeightForPhoneLandscape(MedalSize + 8, 0),
                Pictures.Medal(medal, "ukulele", "streak gradient")
                    .With(Responsive.ForPhoneLandscape(medal, Anchored.Hidden())),
            },
            BuildSpacedGroup(0, 6, 3, new SceneObject("Title") { _title }, new SceneObject("Words") { _text }),
            _segments, BuildSpacedGroup(8, 0, 0, Form.Object), .. BuildProviderButtons(),
        ]).With(new FillViewHeight { InPortrait = false });
        // Centres the form in a large window.
        form.GetBelow<VerticalGroup>()?.Alignment = new(0, 0.5f);
        Object = new("Sign in", active: false)
        {
            RectNode.Fill(), form,
            Buttons.Back(content.OnClose),
        };
    }

    public SceneObject Object { get; }

    public AccountForm Form { get; }

    /// <summary>
    /// Spaces around an address are dropped, but the password is passed on as typed, since spaces
    /// may belong to it.
    /// </summary>
    public string Email => _email.Input.Text.Trim();

    public string Password => _password.Input.Text;

    public void ClearPassword() => _password.Input.Text = "";

    /// <summary>Clears the password when the learner returns from another step, where they may have changed
    /// it.</summary>
    public void ClearAndFocus()
    {
        // Cleared first, so that the password counts as empty when the form looks for a field to
        // focus.
        ClearPassword();
        Form.FocusFirstEmpty();
    }

    public void Show(bool isSignUp)
    {
        // Set before the tab index: if selecting the tab calls SelectTab, that finds the mode
        // already open and doesn't replace the route again.
        _isSignUp = isSignUp;
        Object.Active = true;
        _segments.GetOrAdd<MultiToggle>().SelectedIndex = isSignUp ? 1 : 0;
        _forgotPasswordLink.Active = !isSignUp;
        Form.Title = isSignUp ? "Sign up" : "Log in";
        (_title.Text, _text.Text) = isSignUp
            ? AccountRoutes.AreAccountsOnServer
                ? ("Take it with you", "With an account, your songs, stars and streak are there on every computer.")
                : ("Make it yours",
                    "Your account keeps your songs, stars and streak on this computer, whoever else plays here.")
            : ("Welcome back", "Your songs, stars and streak are waiting.\nLog in, and they are back.");
    }

    /// <summary>Groups parts with additional space above and below.</summary>
    private static SceneObject BuildSpacedGroup(float above, float below, float spacing, params SceneObject[] parts) =>
        new SceneObject("Part")
        {
            new VerticalGroup { Padding = new(0, above, 0, below), Spacing = spacing, ForceExpand = (true, false) },
        }.With(parts);

    /// <summary>Switches between log-in and sign-up. Does nothing if that tab is open, since the URL may have chosen
    /// it.</summary>
    private void SelectTab(int index)
    {
        // Reads as (index == 1) == _isSignUp. In sign-up mode, index 1 gives true == true and
        // returns, while index 0 gives false == true and goes on to the log-in route.
        if (index == 1 == _isSignUp)
            return;
        // The mode isn't changed here; title, texts and _isSignUp follow in Show.
        AccountRoutes.Replace(TabSteps[index]);
        Form.FocusFirstEmpty();
    }

    private void Submit()
    {
        // The mode is read at the moment of submitting, so one form serves both.
        if (_isSignUp)
            _content.SubmitEmailSignup();
        else
            _content.SubmitEmailLogin();
    }

    /// <summary>The buttons of other sign-in providers that this computer supports.</summary>
    private IEnumerable<SceneObject> BuildProviderButtons()
    {
        // With no provider there are no parts at all, so the "or" line never stands without a
        // button below it.
        if (!GoogleSignInPlugin.IsAvailable && !AppleSignInPlugin.IsAvailable)
            yield break;
        yield return new("Or")
        {
            new LayoutElement { Preferred = new(-1, 28) },
            Parts.Text("or", "Caption 1", RectNode.Fill(), null, HorizontalAlignment.Center, VerticalAlignment.Middle),
        };
        if (GoogleSignInPlugin.IsAvailable)
            yield return Buttons.Secondary("Continue with Google", _content.OnLogInWithGoogle);
        if (AppleSignInPlugin.IsAvailable)
            yield return Buttons.Secondary("Continue with Apple", _content.OnLogInWithApple);
    }
}
