using System.Diagnostics.CodeAnalysis;

namespace VevazAzovaz.Popups;

/// <summary>The waiting popup requests. A request leaves only by opening or by being withdrawn.</summary>
public sealed class PopupQueueManager
{
    private readonly List<PopupRequest> _requests = [];

    // Only the kinds are kept: a request holds on to everything its popup was given.
    private readonly List<(PopupType Kind, DateTime At)> _history = [];
    private readonly PopupRequestSorter _sorter = new();

    public bool Enqueue(PopupRequest popupRequest)
    {
        if (!popupRequest.IsValid())
            return false;
        _requests.Add(popupRequest);
        return true;
    }

    public bool ShowInstant(PopupRequest request)
    {
        if (!request.IsValid())
            return false;
        Open(request);
        return true;
    }

    /// <summary>False when the request failed before it had a popup.</summary>
    public bool Open(PopupRequest request)
    {
        try
        {
            request.Open();
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            return false;
        }
        _history.Add((request.RequestedPopupType, DateUtils.ReturnCurrentDate()));
        return true;
    }

    /// <summary>Opens the most urgent of the requests that match.</summary>
    public bool TryPop([NotNullWhen(true)] out PopupRequest? request, Predicate<PopupRequest> match)
    {
        while ((request = _requests.FindAll(match).Min(_sorter)) is not null)
        {
            // It leaves first, so that a pass run by its own opening cannot open it again.
            _requests.Remove(request);
            if (Open(request))
                return true;
        }
        return false;
    }

    public bool HasRequest(Predicate<PopupRequest> match) => _requests.Exists(match);

    public bool HasRequest(PopupType[] popupTypes) => HasRequest(request => popupTypes.Contains(request.RequestedPopupType));

    public void RemoveRequest(Predicate<PopupRequest> match) => _requests.RemoveAll(match);

    public void RemoveRequest(PopupType[] popupTypes) => RemoveRequest(request => popupTypes.Contains(request.RequestedPopupType));

    public void RemoveAllRequests() => _requests.Clear();

    /// <summary>Since the game was started, and today: a desktop game may stay open for a week.</summary>
    public bool IsSeenToday(PopupType popupType, bool useUTC = false) =>
        _history.Exists(seen =>
            seen.Kind == popupType && (useUTC ? seen.At : DateUtils.ToLocal(seen.At)).Date == DateUtils.GetDayStartTime(useUTC)
        );

    public int GetPopupSeenCount() => _history.Count;
}
