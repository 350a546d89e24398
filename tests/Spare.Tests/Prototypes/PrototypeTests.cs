/*
 * Runs small games against the test's cloud and checks sign-in, player names, retries, logging out
 * and analytics. StartGame loads a scene with a game core and one account service; the test then
 * steps the host until the name or the account has reached the awaited state. Results are read
 * from three places: the current account, the name stored in the database, and the recorded
 * events. The helpers let the cloud settle before they read, since writes and events arrive later
 * than the step that causes them.
 */
using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;
using Tamsil.AnalyticsEvents;
using Tamsil.MVP;

namespace Spare.Tests;

public sealed class PrototypeTests : CloudTest
{
    private static readonly EmailCredentials Mira = new("mira@example.org", "a long secret");

    private string? Uid => Cloud.Accounts.CurrentUser?.Uid;

    [Fact]
    public void CreatesAnAccountAndANameForANewPlayer()
    {
        StartGame(new GamerAccountService());
        // The name has to be set on the account and stored in the database; the second may lag
        // behind the first. Checking the account first avoids a database read while there is no
        // user.
        Host.StepUntil(() => Name.Length > 0 && StoredName().Length > 0);

        Assert.Matches("^([A-Z][a-z]+){3}$", Name);
        Assert.Equal(Name, StoredName());
        Assert.Equal(["begin_session", "game_auth_sign_in", "sign_in"], Events());
    }

    [Fact]
    public void KeepsTheAccountOfAKnownPlayer()
    {
        Wait(Cloud.Accounts.SignInAnonymouslyAsync());
        var before = Uid;
        StartGame(new GamerAccountService());
        // The second start reloads the scene with a new service. It must neither change the
        // account nor record the session and the known user again.
        StartGame(new GamerAccountService());
        Host.StepUntil(() => Name.Length > 0);

        Assert.Equal(before, Uid);
        Assert.Equal(["begin_session", "game_auth_has_user"], Events());
    }

    [Fact]
    public void RetriesWithGrowingDelays()
    {
        var tries = 0;
        // Only sign-in calls advance the counter. The first five fail, and null lets a call go
        // through, so the sixth succeeds.
        Cloud.Interceptor = call => call == "SignInAnonymouslyAsync" && ++tries <= 5
            ? Task.FromException(new CloudException(CloudError.Network, "No answer"))
            : null;

        StartGame(new GamerAccountService());
        Host.StepUntil(() => Name.Length > 0);

        // The delay doubles from 1 and stays at 8 once it gets there. Five failures give five
        // delays.
        Assert.Equal([1, 2, 4, 8, 8], Records("game_auth_retry").Select(r => r.Parameters["value"].AsFloat));
        Assert.Equal("No answer", Records("game_auth_failure")[0].Parameters["error"].AsText);
    }

    [Fact]
    public void FallsBackToAnAnonymousAccount()
    {
        // These credentials don't lead to an account, so the service signs in anonymously, records
        // the fallback and takes the name from GameCentreName. An account without providers is an
        // anonymous one.
        StartGame(new Platform(new EmailCredentials("mira", "")));
        Host.StepUntil(() => Name.Length > 0);

        Assert.Equal("Mira", Name);
        Assert.Single(Records("game_auth_fallback"));
        Assert.Empty(Cloud.Accounts.CurrentUser!.Providers);
    }

    [Fact]
    public void LinksAnAnonymousPlayerToThePlatformAccount()
    {
        Wait(Cloud.Accounts.SignInAnonymouslyAsync());
        var before = Uid;
        StartGame(new Platform(Mira));
        Host.StepUntil(() => Cloud.Accounts.CurrentUser?.Email == Mira.Username && Name.Length > 0);

        // The email is attached to the existing account. A new id would cut the player off from
        // data stored under the old one.
        Assert.Equal(before, Uid);
    }

    [Fact]
    public void LoggingOutRemovesTheUser()
    {
        GamerAccountService accounts = new();
        StartGame(accounts);
        // The name of a player who has logged out must not be stored.
        Host.StepUntil(() => Name.Length > 0 && StoredName().Length > 0);

        var user = Wait(ServiceManager.GetAsync<IAuthenticatedUser>());

        accounts.LogOut();
        Host.StepUntil(() => user.Value is null);
        // The extra steps give the game time to sign in again by itself, which it must not do
        // after a logout.
        Host.Step(60);

        Assert.Null(user.Value);
        Assert.Null(Uid);
    }

    [Fact]
    public void AnalyticsAloneDoNotSignIn()
    {
        Show(new SceneObject("Reports") { new CoreLiteAnalytics { Cloud = Cloud } });
        // The calls come right after Show, without a wait for the cloud, so the events have to
        // arrive later by themselves.
        MvpAnalytics.TrackContentImpression("Chord Drill", "s3", "Warm up");
        MvpAnalytics.TrackContentCompleted(
            "Chord Drill", "s3", "Warm up", ContentCompleteType.UserQuit, duration: 42.5f);
        Host.StepUntil(() => Records("complete").Count > 0);

        var (opened, left) = (Records("select")[0].Parameters, Records("complete")[0].Parameters);
        Assert.Equal(("page", "Chord Drill", "s3", "Warm up"), (
            opened["activity_type"].AsText, opened["activity_subtype"].AsText, opened["step_id"].AsText,
            opened["event_label"].AsText));
        Assert.Equal(("user_quit", 42.5f), (left["reason"].AsText, left["activity_duration"].AsFloat));
        // No percentage was given, so the parameter is left out and not sent as zero.
        Assert.False(left["consumed_percentage"].Exists);
        Assert.Null(Wait(ServiceManager.GetAsync<IAuthenticatedUser>()).Value);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AGameCanUseItsOwnCloud(bool persists)
    {
        Show(new SceneObject("Game")
        {
            new GameCore { EnablePersistence = persists, OptionalServices = [new GamerAccountService()] },
        });
        var user = Wait(ServiceManager.GetAsync<IAuthenticatedUser>());
        Host.StepUntil(() => user.Value?.DisplayName is { Length: > 0 });
        Assert.Equal(persists, File.Exists(Path.Combine(Host.Folders.Data, "game.db")));
        Assert.Null(Uid);
    }

    private string Name => Cloud.Accounts.CurrentUser?.DisplayName ?? "";

    private void StartGame(GameService service) => Host.Stage.Scenes.Load(
        "Game", new SceneObject("Game") { new GameCore { Cloud = Cloud, OptionalServices = [service] } });

    /// <summary>
    /// Steps the host and settles the cloud first, so that a name on its way is included. Gives an
    /// empty text when nothing is stored, which lets callers poll it.
    /// </summary>
    private string StoredName()
    {
        Host.Step(5);
        Wait(Cloud.SettleAsync());
        return Wait(Cloud.Database.Root.Child($"v1/display_name/{Uid}").GetValueAsync()).Value as string ?? "";
    }

    private IReadOnlyList<Backend.EventRecord> Records(string name)
    {
        Wait(Cloud.SettleAsync());
        // The recorder returns the newest events first; reversing them gives the order in which
        // they happened. The limit of 100 applies before the filter by name.
        return [.. Wait(Cloud.Recorder.ReadAsync(100)).Reverse().Where(r => r.Name == name)];
    }

    private IEnumerable<string> Events()
    {
        Wait(Cloud.SettleAsync());
        return Wait(Cloud.Recorder.ReadAsync(100)).Reverse().Select(r => r.Name)
            .Where(name => name is "begin_session" or "sign_in" || name.StartsWith("game_", StringComparison.Ordinal));
    }

    /// <summary>
    /// Stands for a platform with its own player name and login, so that a test can choose which
    /// credentials the account service is offered.
    /// </summary>
    private sealed class Platform(ILoginCredentials credentials) : GamerAccountService
    {
        protected override string GameCentreName => "Mira";

        protected override Task<ILoginCredentials?> SelectSignupCredentialsForCurrentPlatform() =>
            Task.FromResult<ILoginCredentials?>(credentials);
    }
}
