namespace Tirro.Model;

using Orvo.Core;

/// <summary>Cursors to parts of the model under the names of their types, where the member has another name.</summary>
public static class TirroModelCursors
{
    public static IMutableObservable<MySongData> MySongDataCursor(this IMutableObservable<TirroModel> model) =>
        model.CursorMySongs();

    public static IMutableObservable<ContentVisitData> ContentVisitDataCursor(
        this IMutableObservable<TirroModel> model) => model.CursorContentVisits();

    public static IMutableObservable<PersistentUsageData> UsageDataCursor(this IMutableObservable<TirroModel> model) =>
        model.CursorUsageData();

    public static IMutableObservable<NotificationData> NotificationDataCursor(
        this IMutableObservable<TirroModel> model) => model.CursorNotificationData();
}
