using Support;

namespace Backend.Tests;

/// <summary>Checks that folders only use those below them, so that a change can only affect those above.</summary>
public sealed class FolderTests
{
    /// <summary>From top to bottom. An empty name stands for the files beside the folders.</summary>
    private static readonly string[] Layers = ["Device", "Service", "Storage", "", "Protocol"];

    /// <summary>The only classes of the device that may use the service.</summary>
    private static readonly string[] Doors = ["FileLink", "ServerWebClient", "LocalCloudImport"];

    [Fact]
    public void AFolderUsesOnlyTheLayersBelowIt()
    {
        var faults = string.Join(
            '\n',
            from type in CompiledUses.Of(typeof(Cloud).Assembly.Location)
            from used in type.Uses
            where LayerOf(used) < LayerOf(type)
                || ((LayerOf(type), LayerOf(used)) is (0, 1) && !Doors.Contains(type.Name))
            select $"{type.File}: {type.Name} may not use {used.Name}");
        Assert.True(faults.Length == 0, faults);
    }

    private static int LayerOf(CompiledType type)
    {
        const string home = "/src/Backend/";
        var file = type.File[(type.File.IndexOf(home, StringComparison.Ordinal) + home.Length)..];
        return Array.IndexOf(Layers, file.Split('/') is [var folder, _, ..] ? folder : "");
    }
}
