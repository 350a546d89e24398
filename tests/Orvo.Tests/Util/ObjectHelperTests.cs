using Orvo.Core.Container;
using Orvo.Core.Extensions;
using Orvo.Core.Utility;

namespace Orvo.Tests.Util;

public sealed class ObjectHelperTests : StageTest
{
    [Theory]
    [InlineData("#FF8800", "#FF8800")]
    [InlineData("0xff8800", "#FF8800")]
    [InlineData("80FF8800", "#FF8800")]
    [InlineData("#GG0000", "#000000")]
    public void ColoursAreReadFromDigits(string text, string colour) =>
        Assert.Equal(colour, ColorExtensions.FromHexString(text).ToHexString());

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
