/*
 * Feeds remote settings to the tutorials and to the welcome popup and checks what they allow or
 * show, and also tests the trimming of an email field. ShowWithServices registers the services,
 * loads the popup layer and shows the model with the objects under test. Settings and session
 * counts have to be set before it is called.
 */
using Modules.Init;
using Orvo.Remoting;
using Orvo.UI.Visual;
using Orvo.Usage;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;
using Tirro.UI;

namespace Pages.Tests;

/// <summary>The remote configuration of tutorials and greetings.</summary>
public sealed class TutorialSettingTests : StageTest
{
    private readonly FixedConfig _config = [];

    private void ShowWithServices(params SceneObject[] objects)
    {
        Modules.Audio.Cairnel.Begin();
        // Recipes are registered before Initialize. The popup recipe reads the instance only when
        // it runs, because the popup scene is loaded later.
        ServiceManager.AddRecipe<IRemoteConfig>(() => _config);
        ServiceManager.AddRecipe(static () => PopupManager.Instance!);
        ServiceManager.Initialize();
        Host.Stage.Scenes.Load("Popups", PopupLayer.Build());
        Show([new("Model") { new TirroModelOwner() }, .. objects]);
        Host.Step(5);
    }

    [Fact]
    public void TheFirstSettingThatNamesATutorialWins()
    {
        _config["t3_tutorial_overlays"] = """{ "tune": true, "strum": null }""";
        _config["t3_tutorial_overlays_test"] = """{ "tune": false, "strum": true, "profile": true }""";
        _config["t3_other"] = """{ "karaoke": true }""";
        // Nothing is allowed before the overlays exist, although the setting names "tune".
        Assert.False(TutorialOverlays.IsTutorialAllowed("tune"));
        ShowWithServices(new SceneObject("Tutorials") { new TutorialOverlays() });
        // "tune" is true in the first setting, which beats the false in the second. "strum" is
        // null there, which also counts as named and means no. "profile" comes from the second
        // setting, and "t3_other" isn't consulted for "karaoke".
        Assert.Equal(
            [true, false, true, false],
            new[] { "tune", "strum", "profile", "karaoke" }.Select(TutorialOverlays.IsTutorialAllowed));
    }

    [Theory]
    [InlineData("true", 3, true, true)]
    [InlineData("true", 2, false, true)]
    [InlineData("false", 9, false, false)]
    public void TheWelcomePopupIsShownOnceToReturningLearners(
        string isWanted, int sessions, bool isShown, bool isSettled)
    {
        _config["t3_show_homepage_iam"] = isWanted;
        UsageManager.SessionCountTotal = sessions;
        ShowWithServices(new SceneObject("Greeting") { new SongsPageIAM() });
        var model = CoreModelLocator.CoreModel;
        model.Swap(static m => m with { ProfileLoaded = true });
        // Model changes are collected in batches. The first call delivers the loaded profile, and
        // the second the changes made during the frames.
        MutableObservable.ApplyUpdateBatch();
        Host.Step(60);
        MutableObservable.ApplyUpdateBatch();
        Assert.Equal(isShown, PopupManager.Instance!.IsPopupOpen);
        Assert.Equal(isSettled, model.Value.ProgressionData.HasSeenHomePageIAM);
    }

    [Fact]
    public void RemovesWhiteSpaceFromAnEmail()
    {
        TextLabel label = new();
        TextField field = new() { Label = label };
        Show(new SceneObject("Field") { new SceneObject("Text") { label }, field, new TrimInput() });
        field.Activate();
        // Spaces at the ends and inside as well as a tab must go, but only after the field has
        // lost the focus.
        Host.Type(" no a@exa\tmple.com ");
        field.Deactivate();
        Host.Step();
        Assert.Equal("noa@example.com", field.Text);
    }
}
