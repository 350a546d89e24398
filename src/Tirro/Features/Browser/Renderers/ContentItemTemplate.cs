namespace Tirro.Browser;

/// The cards for one type of items. Those whose extent along the list is known are only made when they come into view.
public readonly record struct ContentItemTemplate(
    string Id, Template<ContentItemRenderer> Template, float StaticHeight = 0, bool IsColumnItem = false);
