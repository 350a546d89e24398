using Backend;
using Backend.Tests;

namespace CloudServer.Tests;

public sealed class FullDiskTests : CloudTest
{
    [Fact]
    public async Task WhatAServerHasNoRoomForStaysOnTheDeviceUntilItHas()
    {
        var device = await SignedIn("a");
        var text = new string('x', 100_000);
        var cloud = ((RunningServer)Place).Core;
        // As many as there are now.
        await cloud.RunAsync(() => cloud.Store.Number("PRAGMA max_page_count = 1"));
        var played = device.Database.Root.Child("n").SetValueAsync(text);
        await Until(() => !device.IsConnected);
        Assert.False(played.IsCompleted);
        // Also over a restart. The next server has room.
        Close(device);
        device = Open("a");
        await Until(() => device.IsConnected);
        await device.SettleAsync();
        Assert.Equal(text, (await device.Database.Root.Child("n").GetValueAsync()).Value);
    }

    protected override CloudPlace Prepare() => new RunningServer(Folder);
}
