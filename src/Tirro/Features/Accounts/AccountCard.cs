/*
 * Shows who is logged in, as a card in a scene object. The two builders each create the component
 * and add it, with its labels and picture, to the same object. On waking it paints the state
 * without an account, then subscribes Update to the authenticated user for as long as the object
 * lives. Update sets the texts, the picture and _hasAccount together, and Open reads that flag to
 * choose the route.
 */
using System.Globalization;
using Modules.Init;
using Tirro.UI;

namespace Tirro.Accounts;

/// <summary>A card with the learner's name and email. Without an account, it offers to sign up.</summary>
public sealed class AccountCard : LifecycleBehaviour
{
    private const float Height = 84;

    private readonly TextLabel _initial = Parts.Label(
        "", "Heading 2", "text-primary", HorizontalAlignment.Center, VerticalAlignment.Middle);

    private readonly SceneObject _anonymousIcon = Parts.Icon("user", Anchored.Middle(28, 28), "text-primary");
    private readonly TextLabel _name = BuildLine("Title 1");
    private readonly TextLabel _details = BuildLine("Caption 1");
    private bool _hasAccount;

    private AccountCard() { }

    /// <summary>Builds a card that opens the account's page.</summary>
    public static SceneObject BuildLink()
    {
        // The component exists before its card, because the card needs its Open method as the
        // click action.
        AccountCard card = new();
        return Cards.Link("Account card", card.Open, Height).With(card).With(card.BuildContent(44));
    }

    /// <summary>Builds a card that can't be clicked.</summary>
    public static SceneObject BuildWithoutLink()
    {
        AccountCard card = new();
        return Cards.Card("Account card", Anchored.Middle(372, Height))
            .With(new LayoutElement { Preferred = new(-1, Height) }).With(card).With(card.BuildContent(16));
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        // The user service can arrive later, and until then the labels would be blank. This call
        // fills them with the offer to sign up.
        Update(null);
        ServiceManager.Get<IAuthenticatedUser>().Then(user => SubscribeUntilDestroy(user, Update));
    }

    private static TextLabel BuildLine(string style)
    {
        var label = Parts.Label("", style, vertical: VerticalAlignment.Middle);
        label.OverflowMode = TextOverflow.Ellipsis;
        label.Wrap = false;
        // The name and email are the learner's own text, so tags in them aren't interpreted.
        label.WithTags = false;
        return label;
    }

    private IEnumerable<SceneObject> BuildContent(float rightMargin) =>
    [
        new("Picture")
        {
            Anchored.Left(16, 56, 56), new RoundedImage
            {
                Radius = CornerRadius.Capsule,
                Gradient = new(Theme.Colour("yellow/100"), Theme.Colour("surface-page"), 90),
            },
            new SceneObject("Initial") { RectNode.Fill(), _initial }, _anonymousIcon,
        },
        new("Learner") { Anchored.Inside(86, 18, rightMargin, 38), _name },
        new("Address") { Anchored.Inside(86, 44, rightMargin, 18), _details },
    ];

    /// <summary>
    /// The route is chosen at the click and not when the card is built, so it follows the latest
    /// login or log-out.
    /// </summary>
    private void Open() => AccountRoutes.Open(_hasAccount ? AccountRoutes.Details : AccountRoutes.SignupEmail);

    private void Update(IUserIdentity? user)
    {
        var email = user?.Email ?? "";
        _hasAccount = email.Length > 0;
        var name = user?.DisplayName?.Trim() ?? "";
        (_name.Text, _details.Text) = !_hasAccount
            ? ("Keep your progress", "Sign up or log in")
            : (name.Length > 0 ? name : "Your account", email);
        // The first letter can consist of several chars.
        _initial.Text =
            _hasAccount ? StringInfo.GetNextTextElement(name.Length > 0 ? name : email).ToUpperInvariant() : "";
        // The icon and the initial share one circle, so the icon is on just when the initial is
        // empty.
        _anonymousIcon.Active = !_hasAccount;
    }
}
