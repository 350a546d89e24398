using Orvo.Persistence;

namespace Orvo.Tests.Persistence;

public sealed class ModelPersistenceTests : StageTest
{
    private enum Mood
    {
        Calm,
        Bright,
    }

    private sealed record Settings([property: Persist(PersistencePolicy.Device, "settings/mood")] Mood Mood = Mood.Calm)
    {
        [Persist(PersistencePolicy.Device, "settings/flags")]
        public List<bool> Flags { get; init; } = [];
    }

    private sealed record Model
    {
        [Persist(PersistencePolicy.Device, "model/count")]
        public int Count { get; init; } = 3;

        [Persist(PersistencePolicy.Device, "model/name")]
        public string? Name { get; init; }

        [Persist(PersistencePolicy.UserProfile, "model/songs", splitSubKeys: true)]
        public IAssocable<string, int> Songs { get; init; } = PersistentTrie<string, int>.Empty();

        [Persist(PersistencePolicy.UserProfile, "model/level")]
        public int Level { get; init; } = 1;

        public Settings Settings { get; init; } = new();
    }

    private sealed class Profile : IPersistenceModel
    {
        public List<string> Writes { get; } = [];
        public Dictionary<string, object?> Stored { get; } = [];
        public Exception? Failure { get; set; }

        public bool ShouldHandle(PersistencePolicy policy, string key, Type fieldType) =>
            policy == PersistencePolicy.UserProfile;

        public void Serialize(string key, object? value) => Writes.Add($"{key}={value ?? "gone"}");

        public Promise<object?> Deserialize(string key, Type fieldType) =>
            Failure is not null ? Promise<object?>.Rejected(Failure)
            : Stored.TryGetValue(key, out var value) ? Promise<object?>.Resolved(value)
            : Promise<object?>.Rejected(new PersistentPropertyHasNoValueException());
    }

    private readonly Profile _profile = new();

    private ModelPersistence Persistence => new([typeof(Model).Assembly], new PlayerPrefsPersistence(), _profile);

    private Model Load(ModelPersistence from, Model prototype) => from.CreateDeserializer<Model>().Value(prototype);

    [Fact]
    public void RestoresAModelInTheNextSession()
    {
        Model changed = new() { Count = 8, Name = "Ana", Settings = new(Mood.Bright) { Flags = [true, false] } };
        Persistence.CreateSerializer<Model>()(changed);
        Model prototype = new();
        var loaded = Load(Persistence, prototype);
        Assert.Equal((8, "Ana", Mood.Bright), (loaded.Count, loaded.Name, loaded.Settings.Mood));
        Assert.Equal([true, false], loaded.Settings.Flags);
        Assert.Equal((3, Mood.Calm), (prototype.Count, prototype.Settings.Mood));
    }

    [Fact]
    public void WritesOnlyChangedValuesAndEntries()
    {
        var save = Persistence.CreateSerializer<Model>();
        Model model = new() { Songs = PersistentTrie<string, int>.Empty().Assoc("a", 1).Assoc("b", 2) };
        save(model);
        Assert.Equal(
            ["model/songs/a=1", "model/songs/b=2", "model/level=1"],
            _profile.Writes.Order().OrderBy(w => w.Contains("level")));
        _profile.Writes.Clear();
        save(model with { Count = 4 });
        Assert.Empty(_profile.Writes);
        save(model with { Songs = model.Songs.Assoc("b", 5).Dissoc("a") });
        Assert.Equal(["model/songs/a=gone", "model/songs/b=5"], _profile.Writes.Order());
    }

    [Fact]
    public void NeverOverwritesAStoreThatCannotBeRead()
    {
        _profile.Failure = new PersistenceUnavailableException("No network.");
        Assert.True(Persistence.CreateDeserializer<Model>().IsRejected);

        _profile.Failure = new FormatException("Not a number.");
        var persistence = Persistence;
        var model = Load(persistence, new Model());
        Assert.Equal(1, model.Level);
        var save = persistence.CreateSerializer<Model>();
        save(model with { Count = 9 });
        Assert.Empty(_profile.Writes);
        save(model with { Level = 2 });
        Assert.Equal(["model/level=2"], _profile.Writes);

        _profile.Writes.Clear();
        persistence.CreateSerializer<Model>()(model with { Level = 2, Songs = model.Songs.Assoc("a", 1) });
        Assert.Equal(["model/songs/a=1", "model/level=2"], _profile.Writes);
    }

    [Theory]
    [InlineData("True ", typeof(bool), true)]
    [InlineData("bright", typeof(Mood), Mood.Bright)]
    [InlineData("gloomy", typeof(Mood), Mood.Calm)]
    [InlineData("-7", typeof(int?), -7)]
    [InlineData("0.5", typeof(double), 0.5)]
    public void ConvertsTextsToTheRequestedType(string text, Type type, object value)
    {
        Host.UseCulture("de-DE");
        Assert.Equal(value, PersistenceModelBase.DeserializeFromString(text, type));
    }
}
