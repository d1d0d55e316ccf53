/*
 * Starts a new game for each test, since xUnit creates an instance of the class per test, and
 * disposes it afterwards. The helpers open or queue notice popups whose analytics name tells them
 * apart in OpenPopupNames.
 */
namespace Tests.PopupsTests;

/// <summary>The board screen, with no popup open or waiting.</summary>
public abstract class PopupTestBase : IDisposable
{
    protected readonly HeadlessGame Game = new();

    protected PopupTestBase() => Game.Start().RunFor(1);

    protected static PopupStack PopupStack => PopupManager.PopupStack;

    protected static string[] OpenPopupNames => [.. PopupManager.GetActivePopups().Select(popup => popup.GetNameForAnalytics())];

    public virtual void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// Opens at once, as if the game and not the player had asked for it. The new popup is then the
    /// top one, which is how it is found.
    /// </summary>
    protected static BasePopup OpenNoticePopup(string name)
    {
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name), isAutomatic: true);
        return PopupStack.FindPopupInTopLayer()!;
    }

    protected static void OpenNoticePopupWhenIdle(string name) => PopupManager.OpenWhenIdle<NoticePopup>(() => OpenNoticePopup(name));
}

public sealed class PopupRequestingTestFeature(Func<PopupRequest?> getPopupRequest) : FeatureHandlerBase, IAutoPopupHandler
{
    public PopupRequest? GetDuePopupRequest() => getPopupRequest();

    public static void StartTestFeatureThatRequestsPopups(Func<PopupRequest?> getPopupRequest) =>
        CurrentGame.Features!.StartHandler(new PopupRequestingTestFeature(getPopupRequest));
}
