using System.Diagnostics.CodeAnalysis;

namespace VevazAzovaz.Popups;

/// <summary>The waiting popup requests. A request leaves only by opening or by being withdrawn.</summary>
public sealed class PopupQueueManager
{
    private readonly List<QueuedRequest> _requests = [];

    private readonly PopupRequestSorter _sorter = new();

    public bool Enqueue(QueuedRequest popupRequest)
    {
        if (!popupRequest.IsValid())
            return false;
        _requests.Add(popupRequest);
        return true;
    }

    public bool ShowInstant(QueuedRequest request)
    {
        if (!request.IsValid())
            return false;
        Open(request);
        return true;
    }

    /// <summary>False when the request failed before it had a popup.</summary>
    public bool Open(QueuedRequest request)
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
        return true;
    }

    /// <summary>Opens the most urgent of the requests that match.</summary>
    public bool TryPop([NotNullWhen(true)] out QueuedRequest? request, Predicate<QueuedRequest> match)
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

    public bool HasRequest(Predicate<QueuedRequest> match) => _requests.Exists(match);

    public bool HasRequest(PopupType[] popupTypes) => HasRequest(request => popupTypes.Contains(request.RequestedPopupType));

    public void RemoveRequest(Predicate<QueuedRequest> match) => _requests.RemoveAll(match);

    public void RemoveRequest(PopupType[] popupTypes) => RemoveRequest(request => popupTypes.Contains(request.RequestedPopupType));

    public void RemoveAllRequests() => _requests.Clear();

    /// <summary>What can open on that screen, the most urgent first.</summary>
    public IEnumerable<PopupRequest> GetDue(ScreenType screen, Predicate<QueuedRequest>? match = null) =>
        _requests
            .FindAll(request => match?.Invoke(request) != false && request.CanBeOpened(screen) && request.IsValid())
            .Order(_sorter)
            .Select((request, place) => request.AsDue(place - _requests.Count, () => OpenNow(request)));

    private void OpenNow(QueuedRequest request)
    {
        // It leaves first, so that a pass run by its own opening cannot open it again.
        _requests.Remove(request);
        request.Open();
    }
}
