/*
 * Loads the gallery's scenes on a headless host and judges them by their pixels. One test compares
 * each scene with an empty page, the other compares a scene with its own copy.
 */
using Gallery;

namespace Window.Tests;

/// <summary>Opens every scene of the gallery on a headless host.</summary>
public sealed class GalleryTests : StageTest
{
    public static TheoryData<string> Names => [.. GalleryScenes.All.Select(s => s.Name)];

    [Theory, MemberData(nameof(Names))]
    public void EverySceneDrawsSomething(string name)
    {
        // This picture is the baseline: a scene counts as drawn as soon as one byte differs from
        // it.
        Host.Stage.Scenes.Load("Empty", new SceneObject("Page") { new Canvas(), new RoundedImage() });
        Host.Step(2);
        var empty = Host.ReadPixels();
        var shown = GalleryScenes.Find(name).Build();
        Host.Stage.Scenes.Load(name, shown);
        // Some scenes load their content in the background.
        Host.StepUntil(() => !Host.ReadPixels().AsSpan().SequenceEqual(empty));
        // Further frames, and the removal below, let errors show up that come after the first
        // drawing.
        Host.Step(60);
        shown.DestroyNow();
        Host.Step(2);
    }

    [Theory]
    [InlineData("kit")]
    [InlineData("text")]
    [InlineData("controls")]
    [InlineData("choices")]
    [InlineData("layout")]
    [InlineData("shapes")]
    [InlineData("lines")]
    [InlineData("images")]
    [InlineData("effects")]
    [InlineData("popup")]
    public void ACopiedSceneLooksLikeTheOriginal(string name)
    {
        var shown = GalleryScenes.Find(name).Build();
        Host.Stage.Scenes.Load(name, shown);
        var picture = Rest();
        shown.Copy();
        // Without the original, the second picture shows the copy alone. Each colour byte may
        // differ by 2 at most.
        shown.DestroyNow();
        // A cached shadow is rounded once more.
        Assert.InRange(picture.Zip(Rest(), static (one, other) => Math.Abs(one - other)).Max(), 0, 2);

        // Compares without the blinking cursor.
        byte[] Rest()
        {
            Host.Step(60);
            Host.Stage.Keys.Focus(null);
            Host.Step();
            return Host.ReadPixels();
        }
    }
}
