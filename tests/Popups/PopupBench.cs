namespace Tests.PopupsTests;

/// <summary>The game on its board screen, with no popup open or waiting.</summary>
public abstract class PopupBench : IDisposable
{
    protected readonly PlayedGame Game = new();

    protected PopupBench() => Game.Start().Step(1);

    protected static MasterPopupService Service => PopupManager.Service;

    protected static string[] OpenNames => [.. PopupManager.GetActivePopups().Select(popup => popup.GetName())];

    public virtual void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static BasePopup Notice(string name)
    {
        Service.PopupFactory.ShowNotice("key_ok", "key_ok", name);
        return Service.GetLastActivePopup()!;
    }

    protected static QueuedRequest Queue(string name, PopupOpeningType type, PriorityLayer layer = default, int order = 0)
    {
        var request = PopupRequestFactory.CreateEnqueuePopupRequest(PopupType.Settings, () => Notice(name), new(layer, order));
        request.PopupOpeningType = type;
        Assert.True(PopupManager.Enqueue(request));
        return request;
    }
}
