using Orvo.Core.Container;
using Orvo.Core.Extensions;
using Orvo.Core.Utility;

namespace Orvo.Tests.Util;

public sealed class ObjectHelperTests : StageTest
{
    [Theory]
    [InlineData(int.MaxValue, "/Root/A/B/C")]
    [InlineData(2, ".../A/B/C")]
    [InlineData(0, ".../B/C")]
    public void APathNamesAsManyAncestorsAsAllowed(int limit, string path)
    {
        SceneObject c = new("C");
        _ = new SceneObject("Root") { new SceneObject("A") { new SceneObject("B") { c } } };
        Assert.Equal(path, c.FullPathInHierarchy(limit));
    }

    [Theory]
    [InlineData("#FF8800", "#FF8800")]
    [InlineData("0xff8800", "#FF8800")]
    [InlineData("80FF8800", "#FF8800")]
    [InlineData("#GG0000", "#000000")]
    public void ColoursAreReadFromDigits(string text, string colour) =>
        Assert.Equal(colour, ColorExtensions.FromHexString(text).ToHexString());

    [Fact]
    public void AnAverageColourIsTakenFromThePartThatIsAskedFor()
    {
        Texture texture = new(2, 1);
        texture.SetPixels([new(200, 0, 0), new(0, 100, 0)]);
        Assert.Equal(new Colour32(200, 0, 0), texture.GetAverageColor(new Region(0, 0, 1, 1)));
        Assert.Equal(
            new Colour32(0, 100, 0), new Sprite(texture, new Region(1, 0, 1, 1)).GetAverageColor(atlased: true));
        Assert.Equal(new Colour32(141, 70, 0), texture.GetAverageColor());
        texture.Seal();
        Assert.Equal(new Colour32(0, 0, 0, 0), texture.GetAverageColor());
    }

    [Theory]
    [InlineData(512, 1080, 2340, "_s")]
    [InlineData(512, 1440, 3040, "_m")]
    [InlineData(512, 2000, 1200, "_s")]
    [InlineData(256, 1440, 3040, "_s")]
    public void TheSetOfImagesSuitsTheDevice(int memory, int width, int height, string postfix) =>
        Assert.Equal(postfix, RuntimeQualityEstimator.PostfixFor(memory, width, height));

    [Fact]
    public void AListHasAsManyRowsAsItNeeds()
    {
        SceneObject list = new("List") { new SceneObject("Row") { new Touchable() } };
        Show(list);
        foreach (var count in new[] { 3, 5, 1, 0, 2 })
        {
            List<int> filled = [];
            list.SetChildrenCount(count, (i, row) =>
            {
                Assert.NotNull(row.Get<Touchable>());
                filled.Add(i);
            });
            Assert.Equal(Enumerable.Range(0, count), filled);
            Assert.Equal(count, list.Children.Count(static row => row.Active));
            Assert.Equal(Math.Max(1, count), list.Children.Count);
        }
    }

    [Fact]
    public void AnIdleObjectWaitsWhereItIsParked()
    {
        SceneObject used = new("Used"), parked = new("Parked");
        Show(used, parked);
        SceneObjectPool<Touchable> pool = new(() => new SceneObject("Note") { new Touchable() }, used, parked);
        var note = pool.Rent();
        pool.Return(note);
        Assert.Equal((parked, false), (note.Object.Parent, note.Object.Active));
        Assert.Same(note, pool.Rent());
        Assert.Equal((used, true), (note.Object.Parent, note.Object.ActiveInTree));
        Assert.True(new SceneObjectPool<Touchable>(() => new SceneObject("Root") { new Touchable() })
            .Rent().Object.ActiveInTree);
    }

    [Fact]
    public void TheScreenStaysAwakeUntilTheLastOneLetsGo()
    {
        SleepManager.PushSleepLock();
        SleepManager.PushSleepLock();
        SleepManager.PopSleepLock();
        Assert.True(Host.IsKeptAwake);
        SleepManager.PopSleepLock();
        Assert.False(Host.IsKeptAwake);
    }

    [Fact]
    public void AnAnswerAboutAPermissionIsKept()
    {
        var answer = Promise<PermissionState>.Rejected(new InvalidOperationException("No question."));
        RequestDelegatePermissionManager manager = new("notifications", () => answer);
        List<PermissionState> heard = [];
        manager.OnValueChanged += heard.Add;
        Assert.True(manager.Request().IsRejected);
        answer = Promise<PermissionState>.Resolved(PermissionState.Denied);
        manager.Request();
        Assert.Equal([PermissionState.Denied], heard);
        Assert.Equal(PermissionState.Denied, new RequestDelegatePermissionManager("notifications", () => answer).Value);
    }
}
