using System.Globalization;

namespace Engine.Tests;

public sealed class StorageTests : StageTest
{
    [Fact]
    public void PreferencesKeepTheirTypesInEveryCulture()
    {
        Host.UseCulture("de-DE");
        var folder = Host.Folders.Data;
        var written = Host.Stage.Preferences;
        written.Set("a/b.c", 7);
        written.Set("speed", 0.1f);
        written.Set("name", "Lied \"Ä\"\n");
        written.Set("gone", "x");
        written.Delete("gone");
        Host.Pause();

        Preferences read = new(folder);
        Assert.Equal((7, 0.1f, "Lied \"Ä\"\n"), (read.GetInt("a/b.c"), read.GetFloat("speed"), read.GetText("name")));
        Assert.False(read.Has("gone"));
        Assert.Equal((0, 0f, ""), (read.GetInt("gone"), read.GetFloat("gone"), read.GetText("gone")));
        Assert.Equal("0,5", 0.5f.ToString(CultureInfo.CurrentCulture));
    }

    [Fact]
    public void SavesPreferencesWithinASecondAndOnFlush()
    {
        var folder = Host.Folders.Data;
        Host.Stage.Preferences.Set("soon", 1);
        Host.Step(50);
        Host.WaitUntil(() => new Preferences(folder).Has("soon"));
        Host.Stage.Preferences.Set("end", 1);
        Host.Stage.Preferences.Flush();
        Assert.True(new Preferences(folder).Has("end"));
    }

    [Theory]
    [InlineData("{\"kept\": 1", true)]
    [InlineData("", true)]
    [InlineData(null, true)]
    [InlineData("\0\0\0", false)]
    public void RestoresPreferencesAfterDamageAndKeepsTheOldFile(string? damaged, bool hasCopy)
    {
        var folder = Host.Folders.Data;
        var file = Path.Combine(folder, "preferences.json");
        Host.Stage.Preferences.Set("kept", 1);
        Host.Stage.Preferences.Flush();
        File.Delete(file);
        if (damaged is not null)
            File.WriteAllText(file, damaged);
        if (!hasCopy)
            File.WriteAllText(file + ".copy", "{");
        Preferences read = new(folder);
        Assert.Equal(hasCopy, read.Has("kept"));
        read.Set("new", 1);
        read.Flush();
        Assert.Equal((hasCopy, true), (new Preferences(folder).Has("kept"), new Preferences(folder).Has("new")));
        var aside = Directory.GetFiles(folder, "*.unreadable");
        Assert.Equal((damaged is null ? 0 : 1) + (hasCopy ? 0 : 1), aside.Length);
        Assert.Equal(aside.Length, TakeExceptions().Count());
        if (damaged is not null)
            Assert.Contains(damaged, aside.Select(File.ReadAllText));
    }

    [Fact]
    public void AssetsStayLoadedWhileTheyAreInUse()
    {
        var loads = 0;
        var assets = Host.Stage.Assets;
        assets.Add("click", () => $"click {Interlocked.Increment(ref loads)}", "sounds");
        assets.Add("clack", () => "clack", "sounds", "wood");
        assets.Add("number", () => new object(), "sounds");
        assets.Add<string>("broken", () => throw new FormatException("broken"));
        Assert.Equal(["click", "clack", "number"], assets.FindKeys("click", "sounds"));
        Assert.Empty(assets.FindKeys("missing"));

        var all = assets.Load<string>("sounds", "wood");
        var one = assets.Load<string>("click");
        Assert.True(all.Ready.IsPending);
        Host.WaitUntil(() => !one.Ready.IsPending && !all.Ready.IsPending);
        Assert.Equal(["click 1", "clack"], all.Ready.Value);
        all.Release();
        all.Release();
        Assert.Equal("click 1", First("click"));
        one.Release();
        Assert.Equal("click 2", First("click"));

        var broken = assets.Load<string>("broken");
        Host.WaitUntil(() => !broken.Ready.IsPending);
        Assert.IsType<FormatException>(broken.Ready.Error);

        string First(string key)
        {
            var handle = assets.Load<string>(key);
            Host.WaitUntil(() => !handle.Ready.IsPending);
            handle.Release();
            return handle.Ready.Value[0];
        }
    }

    [Fact]
    public void ReadsContentOnlyBelowItsFolder()
    {
        var root = Directory.CreateTempSubdirectory("content-").FullName;
        Directory.CreateDirectory(Path.Combine(root, "content"));
        File.WriteAllText(Path.Combine(root, "content", "a.txt"), "inside");
        File.WriteAllText(Path.Combine(root, "b.txt"), "outside");
        Resources resources = new(Path.Combine(root, "content"));
        Assert.Equal("inside", resources.FindText("a.txt"));
        Assert.Null(resources.FindBytes("b.txt"));
        Assert.Throws<ArgumentException>(() => resources.FindText("../b.txt"));
        Directory.Delete(root, recursive: true);
    }
}
