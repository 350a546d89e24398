using Modules.Init;
using Tamsil.AnalyticsEvents;
using Tamsil.MVP;

namespace Gallery;

/// <summary>A game in a single scene, with its own services, an automatic sign-in and analytics.</summary>
public static class GameScene
{
    public static SceneObject Build() => Services.Of("game", BuildGame);

    private static SceneObject BuildGame()
    {
        GamerAccountService accounts = new();
        var (name, account, reported) = (Rows.Value("…"), Rows.Value("…"), Rows.Value("nothing yet"));
        name.Wrap = account.Wrap = false;
        var opened = 0;
        return new("Game")
        {
            new Canvas { ReferenceSize = new(412, 892) }, PageFrame.Background(), PageFrame.TitleBar("A small game"),
            new SceneObject("Core") { new GameCore { OptionalServices = [accounts] } },
            new StartAction { OnStart = () => Follow().LogErrors() },
            PageFrame.Column(PageFrame.TitleHeight, 24, 14,
                Rows.Card("Player", Rows.ReadOnly("user", "Name", name), Rows.ReadOnly("lock", "Account", account)),
                Rows.Card("Content", Rows.ReadOnly("share", "Reported", reported)),
                Buttons.Primary("Open a round", () =>
                {
                    MvpAnalytics.TrackContentImpression("Round", $"{++opened}", "Guess the chord");
                    reported.Text = $"round {opened} opened";
                }),
                Buttons.Secondary("Leave it", () =>
                {
                    MvpAnalytics.TrackContentCompleted(
                        "Round", $"{opened}", "Guess the chord", ContentCompleteType.UserQuit);
                    reported.Text = $"round {opened} left";
                }),
                Buttons.Tertiary("Sign out", accounts.LogOut),
                Buttons.Tertiary("Sign in", () => accounts.SignIn().LogErrors())),
        };

        async Task Follow() => (await ServiceManager.GetAsync<IAuthenticatedUser>()).Subscribe(user =>
        {
            name.Text = user?.DisplayName ?? "nobody";
            account.Text = user?.Uid ?? "none";
        });
    }
}
