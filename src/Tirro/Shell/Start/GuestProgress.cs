using Backend;
using Orvo.Core.Persistence;
using Orvo.Persistence;
using Ostra.Cloud.Firebase;
using Tirro.Model;

namespace Tirro.Shell;

using Orvo.Core;
using Promise = Orvo.Core.Promise;

/// <summary>Stores the progress of a learner without an account on the device. After a log-out without a network, not
/// even an anonymous account can be created, and the next learner can still begin.</summary>
internal sealed class GuestProgress(IMutableObservable<TirroModel> model) : IPersistenceModel
{
    private readonly ApplicationPersistentValue<string> _stored = new("Tirro.Shell.NobodysProgress", "");

    /// <summary>The address of the profile that the guest has got since the log-out, or "".</summary>
    private readonly ApplicationPersistentValue<string> _profile = new("Tirro.Shell.NobodysProgress#Profile", "");

    /// <summary>The stored values by the model's keys. An entry of a map can also have a key of its own.</summary>
    private JsonNode _values = JsonNode.Object();
    private Action<TirroModel>? _save;

    public bool Exists => _stored.Value.Length > 0;

    private ModelPersistence Persistence => new([typeof(TirroModel).Assembly], this);

    /// <summary>Loads the stored progress into the model, and saves each change from then on.</summary>
    public async Task StartSaving()
    {
        if (_save is not null)
            return;
        // The stored progress is that of an earlier guest, who has an account by now.
        if (_profile.Value.Length > 0)
            Delete();
        var fillModel = await Read();
        _save = Persistence.CreateSerializer<TirroModel>();
        await model.SwapAndCommit(fillModel);
        // A learner may have signed in meanwhile.
        if (_save is not null)
            model.Subscribe(Save, ObservableSubscription.Cold);
    }

    /// <summary>Assigns the progress to the guest's new profile. The assignment outlives a restart, since the profile
    /// may not be readable yet.</summary>
    public void MoveTo(DatabaseReference profile)
    {
        if (Exists && _profile.Value.Length == 0)
            _profile.Value = profile.Address;
    }

    public bool BelongsTo(DatabaseReference profile) => Exists && _profile.Value == profile.Address;

    public void Delete()
    {
        _values = JsonNode.Object();
        _stored.Value = "";
        _profile.Value = "";
    }

    /// <summary>Stops saving, and keeps what is stored.</summary>
    public void StopSaving()
    {
        model.Unsubscribe(Save);
        _save = null;
    }

    /// <summary>Returns a function that fills a model with the stored progress. While a guest plays it changes nothing,
    /// since the model has it already.</summary>
    public Promise<Func<TirroModel, TirroModel>> Read()
    {
        if (_save is not null || !Exists)
            return Promise<Func<TirroModel, TirroModel>>.Resolved(static learner => learner);
        _values = JsonNode.Parse(_stored.Value);
        return Persistence.CreateDeserializer<TirroModel>();
    }

    /// <summary>Returns true for all members, even for those that are otherwise stored on the device.</summary>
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
        var prefix = key + "/";
        var entries = _values.Members.Where(value => value.Key.StartsWith(prefix, StringComparison.Ordinal))
            .Select(value => KeyValuePair.Create(CanonicalValue.ToNodeName(value.Key[prefix.Length..]), value.Value))
            .ToJsonObject();
        return entries.Count == 0 ? null : entries;
    }

    private void Save(TirroModel learner)
    {
        _save?.Invoke(learner);
        _stored.Value = _values.ToJson();
    }
}
