namespace Tirro.Model;

/// <summary>Other names for some of the model's generated cursors. A cursor is an observable that reads and changes one
/// part of the model.</summary>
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
