using Gallery;

namespace Window.Tests;

/// Every scene of the gallery, without a window.
public sealed class GalleryTests : StageTest
{
    public static TheoryData<string> Names => [.. GalleryScenes.All.Select(s => s.Name)];

    [Theory, MemberData(nameof(Names))]
    public void ASceneShowsItselfAndACopyOfItLooksTheSame(string name)
    {
        var scene = GalleryScenes.Find(name);
        var shown = scene.Build();
        Host.Stage.Scenes.Load(name, shown);
        Host.Step(60);
        var picture = Host.Png();
        var copy = scene.HasHistory ? null : shown.Copy();
        shown.DestroyNow();
        Host.Stage.Scenes.Load("Empty");
        Host.Step(60);
        // What moves by itself begins anew in the copy.
        if (copy is not null && name is not ("tweens" or "crowd"))
            Assert.Equal(picture, Host.Png());
        copy?.DestroyNow();
        Host.Step();
        Assert.NotEqual(picture, Host.Png());
    }
}
