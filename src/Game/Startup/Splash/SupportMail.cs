using System.Text;

namespace RibbonRoom;

/// <summary>Opens a mail to support in the player's mail program.</summary>
public static class SupportMail
{
    /// <summary>
    /// The file with the player's save for support. It is in the log folder, because a file in the main data folder would delay the next
    /// start if another program had it open.
    /// </summary>
    public const string AttachedSavePath = "log/support-save.txt";

    public static void OpenMailProgram(string postscript = "", bool withSave = true)
    {
        var mail = CurrentGame.GameConfig.MailData;
        var analytics = Installation.SavedData;
        var version = $"v{App.Version}_{BuildConfig.Instance.BuildNumber} - {GeneralUtils.GetPlatformName()}";
        var subject = $"{mail.SubjectSupport} ( {Installation.DeviceId} | {version} - " + $"{analytics?.RemoteConfigEntity?.Country} )";

        var body = new StringBuilder(Localizer.GetText("key_getting_touch_mail"));
        var files = withSave ? WriteSaveAndGetAttachmentPaths(analytics) : [];
        if (files.Count > 0)
            AppendRequestToAttachFiles(body, files);
        // Uses Windows line endings, because mails need them on every system.
        var text = (body + postscript).ReplaceLineEndings("\r\n");
        Device.OpenUrl($"mailto:{mail.Email}?subject={Uri.EscapeDataString(subject)}&body={Uri.EscapeDataString(text)}");
        CopyAndShowMailAddress(mail.Email);
    }

    private static void AppendRequestToAttachFiles(StringBuilder body, List<string> files)
    {
        const int linesForDescription = 11,
            separatorLength = 52;
        body.Append('\n')
            .Append(Localizer.GetText("key_descr_problem_mail"))
            .Append('\n', linesForDescription)
            .Append('-', separatorLength)
            .Append('\n')
            .Append(Localizer.GetText("key_provide_support_mail"))
            .Append('\n')
            .AppendJoin('\n', files);
    }

    /// <summary>Copies and shows the address, because the game can't know whether a mail program has opened.</summary>
    private static void CopyAndShowMailAddress(string address)
    {
        const int textY = 210,
            sortingOrderAboveSplash = 31_100;
        Device.Clipboard = address;
        var gameRoot = GameRoot.Instance;
        // Only the node of the save error banner is above the splash screen and continues to exist after it.
        var nodeAboveSplash = gameRoot.Node.GetComponentInChildren<SaveErrorBanner>()!.Node;
        gameRoot.CrossSceneViewPool.WarningTextPresenter.ShowOnLoadingScreen(
            Camera.ScreenToWorld(new(Screen.Width / 2, textY)),
            Localizer.GetText("key_support_address", address),
            parent: nodeAboveSplash,
            new()
            {
                TextStyle = WarningText.TextStyle.Avatar,
                WrapsText = true,
                Size = new(1040, 320),
                SortingLayerAndOrder = new(SortingLayer.TopLayer, sortingOrderAboveSplash),
            }
        );
    }

    private static List<string> WriteSaveAndGetAttachmentPaths(InstallationSave? analytics)
    {
        var files = new List<string>();
        if (PlayerDataFiles.Exists(LogFile.LatestPath))
            files.Add(PlayerDataFiles.GetPath(LogFile.LatestPath));
        if (GameRoot.Instance.PlayerSave is not { } save)
            return files;
        var isSaveWritten = TryWriteSaveFile(save, analytics);
        if (isSaveWritten)
            files.Add(PlayerDataFiles.GetPath(AttachedSavePath));
        return files;
    }

    private static bool TryWriteSaveFile(PlayerSave playerSave, InstallationSave? analytics)
    {
        return PlayerDataFiles.TryFileActionOrLogError($"{AttachedSavePath} cannot be written", () =>
            PlayerDataFiles.WriteText(AttachedSavePath, SerializeAndCompress(playerSave) + "\n" + SerializeAndCompress(analytics))
        );

        static string SerializeAndCompress(object? part)
        {
            var json = part == null ? null : JsonUtils.TrySerialize(part);
            return json == null ? "" : JsonUtils.Compress(json);
        }
    }
}
