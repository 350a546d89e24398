using Backend;
using Orvo.Core.Persistence;
using Orvo.Persistence;
using Ostra.Cloud.Firebase;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Stores the progress of guests on the device. A guest is a learner whose profile in the cloud doesn't exist
/// yet or wasn't read yet, since there is no network. Once their profile is read, the progress is merged into
/// it.</summary>
internal sealed class GuestProgress(IMutableObservable<TirroModel> model)
{
    public const string PreferenceKey = "Tirro.Shell.GuestProgress";

    /// <summary>The key of the guest who has no profile yet.</summary>
    private const string NoProfile = "";

    private readonly ApplicationPersistentValue<string> _stored = new(PreferenceKey, "");

    /// <summary>The path in the database of the current guest's profile, or <see cref="NoProfile"/>.</summary>
    private string _ownerProfile = NoProfile;
    private GuestStore? _currentGuest;
    private Action<TirroModel>? _serialize;

    /// <summary>Whether nothing is saved any more until the program ends.</summary>
    private bool _isClosed;

    /// <summary>Whether a guest uses the app. Each change of the model is saved for them.</summary>
    public bool IsSaving => _currentGuest is not null;

    /// <summary>The stored values of each guest, by the path of their profile in the database.</summary>
    private JsonNode Guests => field ??= Parse(_stored.Value);

    /// <summary>Whether the progress of a guest without a profile is stored.</summary>
    public static bool HasGuest(Preferences preferences) => Parse(preferences.GetText(PreferenceKey)).Has(NoProfile);

    /// <summary>Returns all stored values of a learner's model.</summary>
    public static JsonNode Serialize(TirroModel learner)
    {
        GuestStore store = new(JsonNode.Object());
        CreatePersistence(store).CreateSerializer<TirroModel>()(learner);
        return store.Values;
    }

    /// <summary>Loads the stored progress of a guest into the model, and saves each change from then on.</summary>
    /// <param name="profile">The guest's new profile, which wasn't read yet; null if they have none.</param>
    public async Task StartSaving(DatabaseReference? profile = null)
    {
        if (IsSaving || _isClosed)
            return;
        _ownerProfile = profile?.Url ?? NoProfile;
        GuestStore store = new(GetValues(_ownerProfile));
        _currentGuest = store;
        var fillModel = await CreatePersistence(store).CreateDeserializer<TirroModel>();
        if (_currentGuest != store)
            return;
        _serialize = CreatePersistence(store).CreateSerializer<TirroModel>();
        await model.SwapAndCommit(fillModel);
        // A learner may have signed in meanwhile.
        if (_currentGuest == store)
            model.Subscribe(SaveCurrentGuest, ObservableSubscription.Cold);
    }

    /// <summary>Stops saving, and keeps what is stored.</summary>
    public void StopSaving()
    {
        model.Unsubscribe(SaveCurrentGuest);
        _serialize = null;
        _currentGuest = null;
    }

    /// <summary>Stores what a learner takes along while they log in. The cloud deletes their profile before this
    /// program knows the new one. If it is killed then, the next start gives this progress to whoever is signed in: the
    /// same learner, with or without the account.</summary>
    /// <param name="values">The result of <see cref="Serialize"/>, or null if the log-in is over.</param>
    public void SetTakenAlong(JsonNode? values)
    {
        // A guest without a profile is stored there already.
        if (IsCurrentGuest(null))
            return;
        if (values is null)
        {
            Delete(null);
            return;
        }

        Guests[NoProfile] = values;
        WriteToDevice();
        Stage.Running.Preferences.Flush();
    }

    /// <summary>Assigns the progress of the guest without a profile to their new one. Returns it, or null if there is
    /// none.</summary>
    public JsonNode? AssignTo(DatabaseReference profile)
    {
        if (IsSaving && _ownerProfile == NoProfile)
            _ownerProfile = profile.Url;
        if (!Guests.Has(NoProfile))
            return null;
        var values = Guests[NoProfile];
        Guests.Remove(NoProfile);
        AddTo(profile, values);
        return values;
    }

    /// <summary>Stores progress for a profile, into which it is merged once that is read.</summary>
    /// <param name="values">The result of <see cref="Serialize"/>.</param>
    public void AddTo(DatabaseReference profile, JsonNode values)
    {
        AddMissing(values, GetValues(profile.Url));
        Guests[profile.Url] = values;
        WriteToDevice();
        // The account is on the disk already. If the program were killed now, nobody would know whose progress this is.
        Stage.Running.Preferences.Flush();
    }

    /// <summary>Whether the progress in the model is that of the guest who has got this profile, or has none
    /// yet.</summary>
    public bool IsCurrentGuest(DatabaseReference? profile) =>
        IsSaving && _ownerProfile == (profile?.Url ?? NoProfile);

    public bool HasProgressFor(DatabaseReference profile) => Guests.Has(profile.Url);

    /// <summary>Returns a function that fills a model with the progress for a profile. While its guest plays it changes
    /// nothing, since the model has it already.</summary>
    public Promise<Func<TirroModel, TirroModel>> Read(DatabaseReference profile) => IsCurrentGuest(profile)
        ? Promise<Func<TirroModel, TirroModel>>.Resolved(static learner => learner)
        : CreatePersistence(new(GetValues(profile.Url))).CreateDeserializer<TirroModel>();

    /// <summary>Deletes the progress for a profile, or that of the guest without one.</summary>
    public void Delete(DatabaseReference? profile)
    {
        if (!Guests.Remove(profile?.Url ?? NoProfile))
            return;
        WriteToDevice();
        // If the program were killed now, the next start would give this progress to whoever is signed in. Progress for
        // a profile would only be merged into it again, and may not be stored there yet.
        if (profile is null)
            Stage.Running.Preferences.Flush();
    }

    /// <summary>Deletes the progress of the guest without a profile and that for a profile, and saves none until the
    /// program ends. Other learners still find theirs when they log in.</summary>
    public void DeleteAndStopSaving(DatabaseReference? profile)
    {
        _isClosed = true;
        StopSaving();
        Delete(null);
        Delete(profile);
    }

    private static JsonNode Parse(string guests) => guests.Length > 0 ? JsonNode.Parse(guests) : JsonNode.Object();

    private static ModelPersistence CreatePersistence(GuestStore store) => new([typeof(TirroModel).Assembly], store);

    /// <summary>Adds members of an older object that a newer one doesn't have.</summary>
    private static void AddMissing(JsonNode newer, JsonNode older)
    {
        foreach (var (name, value) in older.Members)
        {
            if (!newer.Has(name))
                newer[name] = value;
            else
                AddMissing(newer[name], value);
        }
    }

    private JsonNode GetValues(string profile) => Guests.Has(profile) ? Guests[profile] : JsonNode.Object();

    private void WriteToDevice() => _stored.Value = Guests.Count > 0 ? Guests.ToJson() : "";

    private void SaveCurrentGuest(TirroModel learner)
    {
        if (_currentGuest is null)
            return;
        _serialize?.Invoke(learner);
        Guests[_ownerProfile] = _currentGuest.Values;
        WriteToDevice();
    }

    /// <summary>The values of one guest, including members that are otherwise stored on the device.</summary>
    /// <param name="values">The values by the model's keys. An entry of a map can also have a key of its own.</param>
    private sealed class GuestStore(JsonNode values) : IPersistenceModel
    {
        public JsonNode Values => values;

        public bool ShouldHandle(PersistencePolicy policy, string key, Type fieldType) => true;

        public void Serialize(string key, object? value)
        {
            if (CanonicalValue.Canonicalize(value) is { } content)
                values[key] = (JsonNode)CanonicalValue.FromCanonical(content, typeof(JsonNode))!;
            else
                values.Remove(key);
        }

        public Promise<object?> Deserialize(string key, Type fieldType) => Promise.Resolved().Then(
            () => CanonicalValue.FromCanonical(CanonicalValue.Canonicalize(Find(key)), fieldType));

        private JsonNode? Find(string key)
        {
            if (values.Has(key))
                return values[key];
            var prefix = key + "/";
            var entries = values.Members.Where(value => value.Key.StartsWith(prefix, StringComparison.Ordinal))
                .Select(value => KeyValuePair.Create(
                    CanonicalValue.ToNodeName(value.Key[prefix.Length..]), value.Value))
                .ToJsonObject();
            return entries.Count == 0 ? null : entries;
        }
    }
}
