using Backend;
using Tamsil.Firebase;

namespace Spare.Tests;

public sealed class RemoteConfigPatchSetTests : LaunchedDevicesTest
{
    private Cloud? _cloud;

    [Fact]
    public void MergesPatchesInOrder()
    {
        Wait(Cloud.Configuration.PublishAsync("p_b", """{"x":1,"y":1}"""));
        Wait(Cloud.Configuration.PublishAsync("p_a", """{"x":2,"z":2}"""));
        Wait(Cloud.Configuration.PublishAsync("p_c", "[1]"));
        Wait(Cloud.Configuration.PublishAsync("p_d", "no JSON"));
        using RemoteConfigPatchSet patches = new("p_") { LocalPatch = """{"y":3}""" };
        Host.StepUntil(() => patches.Value.Has("x"));
        Assert.Equal("""{"x":1,"z":2,"y":3}""", patches.Value.ToJson());
        var changes = 0;
        patches.OnValueChanged += _ => changes++;
        Wait(Cloud.Configuration.PublishAsync("other", "1"));
        Wait(Cloud.Configuration.PublishAsync("p_b", null));
        Host.StepUntil(() => patches.Value["x"].AsInt == 2);
        Assert.Equal(1, changes);
    }

    private Cloud Cloud => _cloud ??= StartCloud();

    private Cloud StartCloud()
    {
        var cloud = AddDevice("a");
        Launch(cloud);
        return cloud;
    }
}
