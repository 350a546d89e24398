namespace Orvo.UI;

using Orvo.Core;

/// <summary>Provides data of one type to the other components of its object.</summary>
public abstract class DataSource<T> : Component, IDataSource
{
    private T? _data;

    public Type TypeOfData => typeof(T);

    /// <summary>The data, which are created on first use. As long as they are null, every use tries again.</summary>
    public T? Data => _data ??= InitializeData();

    public object? DataObject => Data;

    public static IEnumerable<IDataSource> FindCompatibleSourcesFor(Component forScript) =>
        forScript.Object.GetAll<IDataSource>().Where(s => s.TypeOfData.IsAssignableTo(typeof(T)));

    /// <summary>Returns the data of the first matching source on the component's own object.</summary>
    public static T? ObtainFor(Component forScript)
    {
        try
        {
            return (T?)FindCompatibleSourcesFor(forScript).First().DataObject;
        }
        catch (Exception error)
        {
            throw new AggregateException($"Data Source for {typeof(T)} not available at {forScript}", error);
        }
    }

    protected abstract T? InitializeData();
}

/// <summary>A data source for a model that can be observed and changed.</summary>
public abstract class ReactiveDataSource<T> : DataSource<IMutableObservable<T>>;

/// <summary>Finds the observable model that a data source on a component's own object provides.</summary>
public static class ReactiveDataSource
{
    public static void Obtain<T>(Component hostScript, out IMutableObservable<T>? model) =>
        model = DataSource<IMutableObservable<T>>.ObtainFor(hostScript);

    public static void Obtain<T>(Component hostScript, out IObservable<T>? model) =>
        model = DataSource<IMutableObservable<T>>.ObtainFor(hostScript);
}
