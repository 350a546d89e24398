namespace Orvo.Config;

/// <summary>An experiment, and the group in it to which the current user belongs.</summary>
public interface IExperiment
{
    string Id { get; }

    string Group { get; }
}

/// <summary>An experiment as plain data.</summary>
public readonly record struct Experiment(string Id, string Group) : IExperiment;

/// <summary>The source of an option's value.</summary>
public enum OptionSource
{
    None,
    Local,
    Default,
    Remote,
}

/// <summary>The value of an option, with its source and the experiment that has chosen it.</summary>
public interface IOptionRepresentation
{
    IExperiment Experiment { get; }

    OptionSource Source { get; }
}

/// <summary>An option that can change while the app runs.</summary>
public interface IOption
{
    Action? OnOptionChanged { get; set; }

    IExperiment Experiment { get; }

    OptionSource Source { get; }

    bool IsExperiment { get; }
}

/// <summary>Converts values of one type to JSON and back.</summary>
public interface ISerializer<T>
{
    string Serialize(T value);

    T Deserialize(string json);
}

/// <summary>An option that can be converted to JSON and back.</summary>
public abstract class JsonOptionRepresentation<TOption, TSerializer> : IOptionRepresentation
    where TOption : JsonOptionRepresentation<TOption, TSerializer> where TSerializer : struct, ISerializer<TOption>
{
    public Experiment Experiment { get; set; }

    public OptionSource Source { get; private set; }

    IExperiment IOptionRepresentation.Experiment => Experiment;

    public static TOption FromJson(string json, OptionSource source)
    {
        var option = default(TSerializer).Deserialize(json);
        option.Source = source;
        return option;
    }

    public string ToJson() => default(TSerializer).Serialize((TOption)this);
}
