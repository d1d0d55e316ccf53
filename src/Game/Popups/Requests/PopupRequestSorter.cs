namespace VevazAzovaz.Popups;

/// <summary>Puts the request that should open first in front.</summary>
public sealed class PopupRequestSorter : IComparer<PopupRequest>
{
    public int Compare(PopupRequest? x, PopupRequest? y)
    {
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
