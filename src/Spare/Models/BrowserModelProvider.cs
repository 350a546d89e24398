using Tirro.Shell;

namespace Spare;

/// <summary>Provides the model of pages that only show cards from a JSON file.</summary>
public sealed class BrowserModelProvider : ReactiveDataSource<BrowserPageData>
{
    protected override IMutableObservable<BrowserPageData> InitializeData() =>
        new MutableObservable<BrowserPageData>(new());
}
