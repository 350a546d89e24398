/*
 * Takes the stage's scene list through opening, failing, closing and replacing scenes. Open
 * returns an operation that stays pending until Host.Step runs the registered factory, so the test
 * steps before it looks at the outcome.
 */
namespace Engine.Tests;

public sealed class ScenesTests : StageTest
{
    [Fact]
    public void OpensAndClosesRegisteredScenes()
    {
        var scenes = Host.Stage.Scenes;
        SceneObject kept = new("kept");
        scenes.Register(0, "Splash", () => new("splash") { kept });
        scenes.Register(1, "Main", () => new("main"));
        scenes.Register(2, "Broken", () => throw new FormatException());

        var splash = scenes.Open(0);
        Assert.True(splash.IsPending);
        Host.Step();
        Assert.Equal((0, "Splash", splash.Value), (splash.Value.Index, splash.Value.Name, scenes.Active));
        var main = scenes.Open("Main");
        var broken = scenes.Open("Broken");
        // One step completes both operations. The factory's exception ends up in broken.Error and
        // doesn't keep "Main" from loading.
        Host.Step();
        Assert.Equal([scenes.Persistent, splash.Value, main.Value], scenes.Loaded);
        Assert.IsType<FormatException>(broken.Error);
        Assert.True(scenes.Open("Nowhere").IsRejected);

        // This has to happen before Close, or the object would go down with its scene.
        kept.MakePersistent();
        scenes.Close(0);
        Host.Step();
        Assert.Null(scenes.Find("splash"));
        Assert.Same(kept, scenes.Find("kept"));
        scenes.Open("Splash", unloadOthers: true);
        kept.DestroyNow();
        Host.Step();
        Assert.Equal(["Persistent", "Splash"], scenes.Loaded.Select(s => s.Name));
    }
}
