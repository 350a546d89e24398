namespace Tirro.Browser;

using Orvo.Core;

/// The model of pages that consist of a document only.
public sealed class BrowserModelProvider : ReactiveDataSource<BrowserPageData>
{
    protected override IMutableObservable<BrowserPageData> InitializeData() =>
        new MutableObservable<BrowserPageData>(new());
}
