namespace Tirro.Model;

using Orvo.Core;

/// <summary>Parts of the model by the names of their records, where a member is called otherwise.</summary>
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
