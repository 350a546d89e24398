/*
 * Turns the stage surface to landscape and back through DeviceManager's tasks, and checks that
 * swapping width and height leaves the device type alone.
 */
namespace Orvo.Tests.Services;

public sealed class DeviceManagerTests : StageTest
{
    [Fact]
    public void TurningTheSurfaceKeepsTheDeviceType()
    {
        Show(new SceneObject("Device") { new DeviceManager() });
        var device = DeviceManager.Instance!;
        var turning = device.LimitAutorotationToLandscapeOnly();
        // The turn needs host steps to finish, so the task must still be open here.
        Assert.False(turning.IsCompleted);
        Host.Step(10);
        Assert.Equal((true, 892, 412), (turning.IsCompleted, Host.Stage.Surface.Width, Host.Stage.Surface.Height));
        turning = device.LimitAutorotationToPortraitOnly();
        Host.Step(10);
        Assert.Equal((true, 412, 892), (turning.IsCompleted, Host.Stage.Surface.Width, Host.Stage.Surface.Height));
        Assert.Equal((DeviceType.Phone, DeviceType.Phone), (device.DeviceType, DeviceManager.DeviceTypePromise.Value));
    }
}
