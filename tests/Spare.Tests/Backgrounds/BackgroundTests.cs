using Orvo.UI.Visual;

namespace Spare.Tests;

public sealed class BackgroundTests : StageTest
{
    private readonly BackgroundImageAnimator _animator = new();
    private readonly BackgroundImageAnimatorContext _context;
    private readonly RectNode _cover = At(0, 0, 400, 800);
    private readonly TileImage _tile = new() { Sprite = new(CreateEdge(64, 64)) { Name = "Hills" } };
    private readonly SceneObject _picture;

    public BackgroundTests()
    {
        _context = new()
        {
            Animator = _animator,
            TransitionConfigurations =
            [
                new() { Type = "song", Duration = 0.5f, Scale = 2, OffsetX = 10, OffsetY = 30, Blur = 0.1f },
                new() { Type = "other" },
            ],
        };
        _picture = new("Picture") { At(50, 100, 100, 100), new Group(), _tile };
        Show(
            new SceneObject("Machine") { new EngineFirst(), new EngineLast(), _animator, _context }, _picture,
            new SceneObject("Cover") { _cover });
    }

    /// <summary>Creates a texture that is black on the left and white on the right.</summary>
    private static Texture CreateEdge(int width, int height)
    {
        Texture texture = new(width, height);
        texture.SetPixels([.. Enumerable.Range(0, width * height).Select(i =>
            i % width < width / 2 ? new Colour32(0, 0, 0) : new Colour32(255, 255, 255))]);
        return texture;
    }

    private SceneObject? Copy => _cover.Object.Children.SingleOrDefault();

    private void Open()
    {
        _context.Prepare(_picture, "song");
        _animator.Appear(_picture, _context.CurrentTypeConfigs, _cover, _context.Image);
    }

    [Fact]
    public void AnimatesABackgroundToTheNextPageAndBack()
    {
        var position = _picture.Rect.WorldMiddle;
        Open();
        Host.Step();
        Assert.Equal(position, Copy?.Rect.WorldMiddle);
        Assert.Equal(0, _picture.Get<Group>()?.Alpha);
        Host.Step(40);
        // Twice as large, 30 below the upper edge, and 10 right of the centre.
        Assert.Equal((new(210, 892 - 130), new(2)), (Copy!.Rect.WorldMiddle, Copy.Rect.Scale));
        Host.WaitUntil(() => Copy.Get<TileImage>()?.Sprite?.Name == "Hills (blurred)");
        Host.Step(130);
        Assert.Equal(0.1f, Copy.Get<TileImage>()?.Blur);
        _animator.Disappear(animated: true);
        Host.Step(20);
        Assert.NotNull(Copy);
        Host.Step(20);
        Assert.Equal((null, 1), (Copy, _picture.Get<Group>()?.Alpha));
        Assert.True(_tile.Sprite?.Texture.Exists);
    }

    [Fact]
    public void QuickPageChangesShowOneBackground()
    {
        Open();
        _animator.Disappear(animated: true);
        Assert.Equal((null, 1), (Copy, _picture.Get<Group>()?.Alpha));
        Open();
        Host.Step(10);
        _animator.Disappear(animated: true);
        Host.Step(3);
        Open();
        Host.Step(60);
        Assert.Equal((new(2), 0), (Copy?.Rect.Scale, _picture.Get<Group>()?.Alpha));
        _animator.Disappear(animated: false);
        Assert.Equal((null, 1), (Copy, _picture.Get<Group>()?.Alpha));
    }

    [Fact]
    public void AnInternalTransitionMovesTheBackground()
    {
        InternalTransition transition = new();
        View page = new(), next = new();
        BackgroundImageAnimatorContext context = new()
        {
            Animator = _animator, TransitionConfigurations = _context.TransitionConfigurations,
        };
        Page.Add(new SceneObject("Page") { new Group(), page, context });
        Page.Add(new SceneObject("Next") { new Group(), next });
        context.Prepare(_picture, "song");
        transition.DismissalAnimator(page, next).Begin();
        Host.Step(40);
        Assert.Equal(new(2), next.Object.Find("Picture(Clone)")?.Rect.Scale);
        transition.PresenterAnimator(page, next).Begin();
        Host.Step(40);
        Assert.Null(next.Object.Find("Picture(Clone)"));
    }

    [Fact]
    public void RejectsAnUnknownType() =>
        Assert.Throws<Contract.AssertionException>(() => _context.TransitionConfigsForType("Song"));

    [Fact]
    public void BlursOnlyTheLatestPicture()
    {
        Observable<Sprite?> source = new(new(CreateEdge(1024, 1024)) { Name = "large" });
        using BackgroundImageBlurMapDecorator blurred = new(source, 4);
        List<string?> names = [];
        blurred.OnValueChanged += sprite => names.Add(sprite?.Name);
        source.Value = new(CreateEdge(32, 16)) { Name = "small" };
        source.Value = null;
        Host.WaitUntil(() => names.Count > 0);
        Host.Step(30);
        Assert.Equal(["small (blurred)"], names);
        Assert.Equal((4, 32), (blurred.Value?.Texture.Levels, blurred.Value?.Texture.Width));
        source.Value = new(CreateEdge(32, 7)) { Name = "too small" };
        Assert.Equal("too small", blurred.Value?.Name);
    }

    [Fact]
    public void EachBlurLevelIsHalfAsLarge()
    {
        var levels = BlurPyramid.Build(CreateEdge(64, 32).GetPixels(), 64, 4);
        Assert.Equal([2048, 512, 128, 32], levels.Select(static level => level.Length));
        var last = levels[3].Take(8).Select(static pixel => (int)pixel.R).ToArray();
        Assert.Equal(last.Order(), last);
        Assert.InRange(last[3], 40, 128);
        Assert.InRange(last[4], 128, 215);
    }

    [Fact]
    public void BlursUntilTheLastRequestEnds()
    {
        BackdropBlur screen = new();
        BackgroundBlur veil = new() { BlurScreen = screen, Duration = 0.2f, BlurRadius = 3 };
        Page.Add(new SceneObject("Veil", active: false) { veil, new SceneObject("Screen") { screen } });
        veil.PushVeil();
        veil.PushVeil();
        veil.PopVeil();
        Host.Step(20);
        Assert.Equal((3, new Colour(0.6f, 0.6f, 0.6f)), (screen.Radius, screen.Tint));
        veil.PopVeil();
        Host.Step(3);
        veil.PushVeil();
        Host.Step(20);
        Assert.Equal((3, true), (screen.Radius, veil.Object.Active));
        veil.PopVeil();
        Host.Step(20);
        Assert.Equal((0, false), (screen.Radius, veil.Object.Active));
    }
}
