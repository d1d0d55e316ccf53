namespace Tests.PopupsTests;

/// <summary>The game on its board screen, with no popup open or waiting.</summary>
public abstract class PopupBench : IDisposable
{
    protected readonly HeadlessGame Game = new();

    protected PopupBench() => Game.Start().RunFor(1);

    protected static PopupService Service => PopupManager.PopupService;

    protected static string[] OpenNames => [.. PopupManager.GetActivePopups().Select(popup => popup.GetReportedName())];

    public virtual void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static BasePopup Notice(string name)
    {
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name), isAutomatic: true);
        return Service.FindTopLayerPopup()!;
    }

    /// <summary>To follow when what is open has gone.</summary>
    protected static void Later(string name) => PopupManager.OpenWhenIdle<NoticePopup>(() => Notice(name));
}

/// <summary>A feature that says by itself what it is told to.</summary>
public sealed class Teller(Func<PopupRequest?> answer) : FeatureHandlerBase, IPopupHandler
{
    public PopupRequest? GetDuePopup() => answer();

    public static void Add(Func<PopupRequest?> answer) => CurrentGame.Features!.StartHandler(new Teller(answer));
}
