/*
 * Covers what a learner sees before the program is ready: a failed sign-in, a picture that bridges
 * the start, and the variant chosen for a device. The failure test builds the splash by hand
 * around a promise that it rejects itself, while the picture test goes through ShowSplash,
 * PrepareStage and Begin in that order. Both compare captured pixels, so a small change on the
 * screen is enough to fail them. A last test checks the string labels of the deployed content
 * against their pitches.
 */
using Modules.Init;
using Orvo.Music.Instrument;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Tirro.Splash;

namespace Tirro.Tests;

public sealed class SplashTests : CloudTest
{
    /// <summary>A sign-in that never completes. Analytics waits for it, and the splash waits for analytics.</summary>
    private sealed class FailingSignIn(Promise<IAuthenticatedUser> user) : ServicePluginObject
    {
        /// <summary>
        /// Hands out the test's own promise as the user, so the test decides when the sign-in
        /// fails.
        /// </summary>
        public override void Initialize() => ServiceManager.AddRecipe(() => user);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(5.2)]
    [InlineData(7)]
    public void ShowsAFailureUntilTheProgramIsClosed(double seconds)
    {
        List<string> reports = [];
        AnalyticsEvent.DirectLogging = (name, _) => reports.Add(name);
        Promise<IAuthenticatedUser> user = new();
        Configuration configuration = new()
        {
            AppIdentity = new("", "", "app", "shared", "workflows"),
            Content = Deployment.Load().Content,
            Deeplink = new([], [], ""), Support = new(""), ServicePlugins = [new FailingSignIn(user)],
        };
        Host.Stage.Scenes.Persistent.Add(Startup.BuildSystem());
        var splash = SplashScene.Build("a");
        splash.SplashScreen.Object.Add(new TirroSplashController
        {
            AppConfig = configuration, SceneIdToLoad = 1, Splash = splash,
        });
        Host.Stage.Scenes.Load("Splash", splash.SplashScreen.Object);
        Host.WaitUntil(() => NetConnectivity.IsConnectionAvailable);
        // Sixty frames count as a second, so 5.2 seconds are 312 frames. The rows let the failure
        // arrive at different moments of the splash.
        Host.Step((int)(60 * seconds));
        user.Reject(new InvalidOperationException("The account is locked."));
        Host.Step(60);
        var picture = Host.Stage.Surface.Capture().GetPixels();
        Assert.Contains((Colour32)Colour.Black, picture);
        // Seven more seconds must not change a pixel: the failure stays and nothing loads over it.
        Host.Step(60 * 7);
        Assert.Equal(picture, Host.Stage.Surface.Capture().GetPixels());
        Assert.Contains(
            Host.Stage.Scenes.FindAll<TextLabel>(), l => l.Text == "Could not connect.\nThe account is locked.");
        // The splash reports this event itself, because analytics isn't available.
        Assert.Single(reports, "splash_failed");
    }

    [Fact]
    public void ThePictureStaysStillDuringTheStart()
    {
        var splash = SplashScene.Build("a");
        Startup.ShowSplash(Host.Stage, splash);
        Host.Step();
        var first = Host.Stage.Surface.Capture().GetPixels();
        // Makes sure that the splash was really drawn; otherwise the loop below could compare
        // empty pictures and pass.
        Assert.Contains((Colour32)Theme.Colour("wood/900"), first);
        Startup.PrepareStage(Host.Stage);
        Startup.Begin(Host.Stage, Cloud, splash);
        for (var frame = 0; frame < 5; frame++)
        {
            // The start does its work during these frames, and each of them must equal the one
            // drawn before it began.
            Host.Step();
            Assert.Equal(first, Host.Stage.Surface.Capture().GetPixels());
        }
    }

    /// <summary>
    /// Pins the result for fixed device names. A changed calculation that moves one of them to the
    /// other variant fails here.
    /// </summary>
    [Theory]
    [InlineData("a", SplashExperiment.Variant.Control)]
    [InlineData("b", SplashExperiment.Variant.Treatment)]
    [InlineData("e", SplashExperiment.Variant.Control)]
    public void AssignsADeviceToItsVariant(string device, SplashExperiment.Variant variant) =>
        Assert.Equal(variant, SplashExperiment.GetVariantFor(device));

    /// <summary>The pegs are in the reverse order of the pitches.</summary>
    [Fact]
    public void StringLabelsMatchTheirPitches()
    {
        string[] notes = ["C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"];
        var content = Deployment.Load().Content;
        foreach (var tuning in Enum.GetValues<TuningType>())
        {
            var definition = content.TunerDefinition(tuning);
            // The remainder drops the octave: a pitch of 67 gives 67 % 12 = 7, which is G.
            Assert.Equal(
                definition.StringLabels, definition.StringPitches.Reverse().Select(pitch => notes[pitch % 12]));
        }
    }
}
