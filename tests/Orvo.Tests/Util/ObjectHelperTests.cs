/*
 * Checks colour parsing, the lock count that keeps the screen on, and the storing of a
 * permission's state, the last two against the host of the stage.
 */
using Orvo.Core.Extensions;
using Orvo.Core.Utility;

namespace Orvo.Tests.Util;

public sealed class ObjectHelperTests : StageTest
{
    /// <summary>
    /// Of eight digits the first two are missing from the result, and text that is no number gives
    /// black.
    /// </summary>
    [Theory]
    [InlineData("#FF8800", "#FF8800")]
    [InlineData("0xff8800", "#FF8800")]
    [InlineData("80FF8800", "#FF8800")]
    [InlineData("#GG0000", "#000000")]
    public void ParsesHexadecimalColours(string text, string colour) =>
        Assert.Equal(colour, ColorExtensions.FromHexString(text).ToHexString());

    [Fact]
    public void KeepsTheScreenOnUntilTheLastLockIsReleased()
    {
        SleepManager.PushSleepLock();
        SleepManager.PushSleepLock();
        SleepManager.PopSleepLock();
        Assert.True(Host.IsKeptAwake);
        SleepManager.PopSleepLock();
        Assert.False(Host.IsKeptAwake);
    }

    [Fact]
    public void StoresThePermissionState()
    {
        var answer = Promise<PermissionState>.Rejected(new InvalidOperationException("No question."));
        RequestDelegatePermissionManager manager = new("notifications", () => answer);
        List<PermissionState> states = [];
        manager.OnValueChanged += states.Add;
        // A rejected request stores nothing and raises no event, so the list below holds just the
        // later Denied.
        Assert.True(manager.Request().IsRejected);
        answer = Promise<PermissionState>.Resolved(PermissionState.Denied);
        manager.Request();
        Assert.Equal([PermissionState.Denied], states);
        // A second manager of the same name reads the stored state without a request.
        Assert.Equal(PermissionState.Denied, new RequestDelegatePermissionManager("notifications", () => answer).Value);
    }
}
