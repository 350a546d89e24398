using Orvo.Core.Persistence;
using Tirro.Model;

namespace Tirro.Shell;

using Orvo.Core;

/// <summary>After a log-out without a network nobody can be signed in, and the next learner begins all the same. What
/// they have practised is kept on the device until they have an account. Playlists and the like come along only if the
/// program runs until then.</summary>
internal sealed class NobodysProgress(IObservable<TirroModel> model)
{
    private readonly ApplicationPersistentValue<string> _kept = new("Tirro.Shell.NobodysProgress", "");
    private IObservable<IAssocable<string, ProgressionEvent>>? _events;

    public bool Exists => _kept.Value.Length > 0;

    public void Follow()
    {
        if (_events is not null)
            return;
        _events = model.Cursor(static model => model.ProgressionData.ProgressionEvents);
        _events.Subscribe(Keep, ObservableSubscription.Cold);
    }

    public void Forget() => _kept.Value = "";

    /// <summary>What was kept stays.</summary>
    public void Rest()
    {
        _events.Unsubscribe(Keep);
        _events = null;
    }

    public TirroModel AddTo(TirroModel learner) => learner with
    {
        ProgressionData = learner.ProgressionData with
        {
            ProgressionEvents = Read().Aggregate(
                learner.ProgressionData.ProgressionEvents, static (events, done) => events.Assoc(done.Key, done.Value)),
        },
    };

    private void Keep(IAssocable<string, ProgressionEvent> events)
    {
        var kept = JsonNode.Object();
        foreach (var (number, done) in events)
            kept[number] = done.Json;
        _kept.Value = kept.Count == 0 ? "" : kept.ToJson();
    }

    private IEnumerable<KeyValuePair<string, ProgressionEvent>> Read() => _kept.Value.Length == 0 ? []
        : JsonNode.Parse(_kept.Value).Members.Select(static done =>
            KeyValuePair.Create(done.Key, new ProgressionEvent { Json = done.Value }));
}
