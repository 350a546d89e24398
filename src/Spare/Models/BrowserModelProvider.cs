namespace Tirro.Browser;

using Orvo.Core;

/// <summary>The model of pages that consist of a document only.</summary>
public sealed class BrowserModelProvider : ReactiveDataSource<BrowserPageData>
{
    protected override IMutableObservable<BrowserPageData> InitializeData() =>
        new MutableObservable<BrowserPageData>(new());
}
