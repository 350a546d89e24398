using Orvo.Core.Persistence;
using Orvo.Persistence;
using Ostra.Cloud.Firebase;
using Tirro.Model;

namespace Tirro.Shell;

using Orvo.Core;
using Promise = Orvo.Core.Promise;

/// <summary>After a log-out without a network nobody can be signed in, and the next learner begins all the same. What
/// would be in their profile is kept on the device until they have an account.</summary>
internal sealed class GuestProgress(IMutableObservable<TirroModel> model) : IPersistenceModel
{
    private readonly ApplicationPersistentValue<string> _stored = new("Tirro.Shell.NobodysProgress", "");

    /// <summary>By the keys of the model, also where each entry has one.</summary>
    private JsonNode _values = JsonNode.Object();
    private Action<TirroModel>? _save;

    public bool Exists => _stored.Value.Length > 0;

    private ModelPersistence Persistence => new([typeof(TirroModel).Assembly], this);

    /// <summary>Whoever was nobody before goes on.</summary>
    public async Task StartSaving()
    {
        if (_save is not null)
            return;
        var read = await Read();
        _save = Persistence.CreateSerializer<TirroModel>();
        await model.SwapAndCommit(read);
        // Somebody may have come meanwhile.
        if (_save is not null)
            model.Subscribe(Save, ObservableSubscription.Cold);
    }

    public void Delete()
    {
        _values = JsonNode.Object();
        _stored.Value = "";
    }

    /// <summary>What was kept stays.</summary>
    public void StopSaving()
    {
        model.Unsubscribe(Save);
        _save = null;
    }

    /// <summary>Gives back what was kept. Whoever is nobody now has it in their model.</summary>
    public Promise<Func<TirroModel, TirroModel>> Read()
    {
        if (_save is not null || !Exists)
            return Promise<Func<TirroModel, TirroModel>>.Resolved(static learner => learner);
        _values = JsonNode.Parse(_stored.Value);
        return Persistence.CreateDeserializer<TirroModel>();
    }

    /// <summary>What they choose for this device as well.</summary>
    public bool ShouldHandle(PersistencePolicy policy, string key, Type fieldType) => true;

    public void Serialize(string key, object? value)
    {
        if (CanonicalValue.Canonicalize(value) is { } content)
            _values[key] = (JsonNode)CanonicalValue.FromCanonical(content, typeof(JsonNode))!;
        else
            _values.Remove(key);
    }

    public Promise<object?> Deserialize(string key, Type fieldType) =>
        Promise.Resolved().Then(() => CanonicalValue.FromCanonical(CanonicalValue.Canonicalize(Find(key)), fieldType));

    private JsonNode? Find(string key)
    {
        if (_values.Has(key))
            return _values[key];
        var above = key + "/";
        var entries = _values.Members.Where(value => value.Key.StartsWith(above, StringComparison.Ordinal))
            .Select(value => KeyValuePair.Create(CanonicalValue.ToName(value.Key[above.Length..]), value.Value))
            .ToJsonObject();
        return entries.Count == 0 ? null : entries;
    }

    private void Save(TirroModel learner)
    {
        _save?.Invoke(learner);
        _stored.Value = _values.ToJson();
    }
}
