using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Orvo.Workflow.V1;

/// <summary>Stores a learner's cohort in each experiment, and whether they have seen the change that it
/// tests.</summary>
internal static class ExperimentRecord
{
    private const string RecordVariable = "@wf_exp";
    private const string PropertyName = "wf_exp";

    /// <summary>Stores the learner's state in an experiment, and sends an event about it.</summary>
    public static void Report(IExecutionEngine engine, string eventName, string experiment, string cohort, string state)
    {
        AssocIn(engine, [experiment, cohort], state);
        Dictionary<string, object?> parameters = new() { ["experiment"] = experiment, ["variant"] = cohort };
        engine.RequestExternalSideEffect(effects => effects.SendAnalyticsEvent(eventName, parameters));
    }

    /// <summary>Sets the value at a path of the record, and reports the whole record to analytics.</summary>
    private static void AssocIn(IExecutionEngine engine, ReadOnlySpan<string> path, string value)
    {
        var record = ParseRecord(engine.GetVariable(RecordVariable));
        var node = record;
        foreach (var key in path[..^1])
        {
            if (node[key].Kind != JsonKind.Object)
                node[key] = JsonNode.Object();
            node = node[key];
        }

        node[path[^1]] = value;
        var text = record.ToJson();
        engine.SetVariable(RecordVariable, text);
        engine.RequestExternalSideEffect(effects => effects.SetAnalyticsUserProperty(PropertyName, text));
    }

    private static JsonNode ParseRecord(string text)
    {
        try
        {
            if (text.Length > 0 && JsonNode.Parse(text) is { Kind: JsonKind.Object } record)
                return record;
        }
        catch (FormatException error)
        {
            Log.Warning($"The record of experiments can't be read: {error.Message}");
        }

        return JsonNode.Object();
    }
}

/// <summary>Decides by the learner's id whether they take part in an experiment, and in which cohort. The result is
/// always the same.</summary>
internal sealed class ExperimentAssign(NodeFields fields) : IMacro
{
    /// <summary>The number of possible hashes, 2⁶⁴.</summary>
    private const double AllHashes = 1.8446744073709552e19;

    /// <summary>The number of characters of the id that decide about taking part. The others decide about the
    /// cohort.</summary>
    private const int CoverageCharacters = 4;

    private readonly string _id = fields.Text("id", "experiment");
    private readonly double _coverage = fields.Double("coverage", 1);
    private readonly IReadOnlyList<KeyValuePair<string, JsonNode>> _variant = fields.Map("variant") ?? [];
    private readonly IReadOnlyDictionary<string, string?> _testers =
        fields.Texts("testers") ?? new Dictionary<string, string?>();
    private readonly IReadOnlyDictionary<string, string?>? _branch = fields.Texts("branch");

    public void Emit(string name, ITargetMachine machine)
    {
        var address = machine.SourceMapAddress;
        Macro.Append(machine, new Instructions.MachineInstruction(engine =>
        {
            var uid = engine.GetVariable("@private_user_id");
            if (string.IsNullOrWhiteSpace(uid))
                Log.Error($"Bad user id {uid} for experiment '{_id}'");
            if (string.IsNullOrWhiteSpace(uid) || GetCohortFor(uid) is not { } cohort)
                return true;
            ExperimentRecord.Report(engine, "experiment_assign", _id, cohort, "assign");
            engine.SetVariable(_id + "_cohort", cohort);
            engine.Jump(Macro.JumpLocal(_branch?[cohort], address), ExecutionJumpMode.Jump);
            return false;
        }));
    }

    /// <summary>Returns a hash that is the same on all devices.</summary>
    public static ulong GetUInt64Hash(string text)
    {
        var digest = SHA256.HashData(Encoding.UTF8.GetBytes(text));
        ulong hash = 0;
        for (var i = 0; i < digest.Length; i += sizeof(ulong))
            hash ^= BinaryPrimitives.ReadUInt64LittleEndian(digest.AsSpan(i));
        return hash;
    }

    /// <summary>The learner's cohort, or null if they don't take part.</summary>
    public string? GetCohortFor(string userId) =>
        _testers.TryGetValue(userId, out var cohort) ? cohort
        : _coverage * AllHashes < GetUInt64Hash(userId[..CoverageCharacters]) ? null
        : GetCohortForHash(GetUInt64Hash(userId[CoverageCharacters..]));

    /// <summary>Returns the cohort for a hash. Each cohort has a part of all hashes that is proportional to its weight.
    /// Null if there are no cohorts.</summary>
    public string? GetCohortForHash(ulong hash)
    {
        var weights = _variant
            .Select(static v => (v.Key, Weight: v.Value.Kind == JsonKind.Number ? v.Value.AsDouble : 0))
            .Where(static v => v.Weight > 0).ToList();
        var allocation = weights.Sum(static v => v.Weight) * hash / AllHashes;
        var sum = 0.0;
        foreach (var (cohort, weight) in weights)
        {
            sum += weight;
            if (sum >= allocation)
                return cohort;
        }

        return weights.Count == 0 ? null : weights[^1].Key;
    }
}

/// <summary>Reports that the learner has seen the change that an experiment tests.</summary>
internal sealed class ExperimentActivate(NodeFields fields) : IMacro
{
    private readonly string _id = fields.Text("id", "");
    private readonly string _marker = fields.Text("marker", "active");

    public void Emit(string name, ITargetMachine machine) =>
        Macro.Append(machine, new Instructions.MachineInstruction(engine => ExperimentRecord.Report(
            engine, "experiment_activate", _id, engine.GetVariable(_id + "_cohort"), _marker)));
}
