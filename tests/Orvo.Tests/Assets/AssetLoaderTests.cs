/*
 * Checks that assets are found by key or label, that failures and cancellation are reported, and
 * that templates are instantiated. Assets are registered with factories on the host's stage, and
 * Refusal returns the exception of a failed load.
 */
using Orvo.AssetManagement;

namespace Orvo.Tests.Assets;

public sealed class AssetLoaderTests : ContentTest
{
    [Fact]
    public void LoadsAssetsByKeyOrLabel()
    {
        Host.Stage.Assets.Add("c", static () => "C", "chords");
        Host.Stage.Assets.Add("g", static () => "G", "chords");
        Host.Stage.Assets.Add<string>("broken", static () => throw new FormatException());
        Host.Stage.Assets.Add<Template<Canvas>>("popup", static () => static () =>
            new SceneObject("Popup") { new Canvas() });
        Assert.Equal("G", Wait(AssetLoader.Load<string>("g")));
        // The asset g matches both the label and its own key but comes once.
        Assert.Equal(["C", "G"], Wait(AssetLoader.LoadMultiple<string>(["chords", "g"])));
        Assert.Equal(["G"], Wait(AssetLoader.LoadMultiple<string>(["chords", "g"], MergeMode.Intersection)));
        // The key none matches nothing, so the next one decides, and the label yields both chords.
        Assert.Equal(["C", "G"], Wait(AssetLoader.LoadMultiple<string>(["none", "chords", "g"], MergeMode.First)));
        Assert.Equal("key: none", Refusal<string>("none").Message);
        Assert.Equal((true, false), (Wait(AssetLoader.Exists("g")), Wait(AssetLoader.Exists("none"))));
        // A wrong type has no inner exception, while the exception of a failing factory is kept.
        Assert.Null(Refusal<Sprite>("g").InnerException);
        Assert.IsType<FormatException>(Refusal<string>("broken").InnerException);

        Show();
        Assert.Same(Page, Wait(AssetLoader.Instantiate("popup", Page)).Parent);
        Assert.True(Wait(AssetLoader.Instantiate("popup")).ActiveInTree);

        var told = 0;
        // A load that is cancelled from the start runs its callback, but its promise stays
        // pending.
        var cancelled = AssetLoader.Load<string>("g", new CancellationToken(true), () => told++);
        Host.WaitUntil(() => told == 1);
        Assert.True(cancelled.IsPending);

        AssetLoadingException Refusal<T>(string key) where T : class =>
            Assert.IsType<AssetLoadingException>(WaitForError(AssetLoader.Load<T>(key)));
    }
}
