/*
 * Compares the opening types first and asks PopupRequestHelper.Compare only on a tie, so a Click
 * precedes an AutoPopup whatever their layers are.
 */
namespace VevazAzovaz.Popups;

/// <summary>Puts the request that should open first in front.</summary>
public sealed class PopupRequestSorter : IComparer<QueuedRequest>
{
    public int Compare(QueuedRequest? x, QueuedRequest? y)
    {
        // Also covers two nulls, so below at most one side can be null. A null sorts before any
        // request.
        if (x == y)
            return 0;
        if (y is null)
            return 1;
        if (x is null)
            return -1;
        int byType = x.PopupOpeningType.CompareTo(y.PopupOpeningType);
        return byType != 0 ? byType : PopupRequestHelper.Compare(x.PriorityData, y.PriorityData);
    }
}
