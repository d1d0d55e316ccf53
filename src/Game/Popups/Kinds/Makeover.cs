namespace VevazAzovaz.Popups;

// The makeover's tasks and characters, and the player's profile.
public static partial class PopupManager
{
    private static MetaData MetaData => MasterController.Instance.MainBoardData.MetaData;

    /// <param name="setToMax">The next character begins with it.</param>
    /// <param name="byItself">The player has not asked for it.</param>
    public static void ShowMetaTaskOrNewCharacter(bool setToMax, bool byItself = false)
    {
        if (Board?.IsEventBoard != false)
            return;
        if (BoardEntity.Meta.WaitingNewCharacter && !setToMax)
            ShowNewCharacterOrDownloadPopup();
        else
            ShowNow(Open, CanOpen);

        bool CanOpen() =>
            !IsPopupActive<MetaTasksPopup>()
            && MetaData.GetActiveMetaTaskItem(BoardEntity.Meta) != null
            && (setToMax || !BoardEntity.Meta.WaitingNewCharacter);

        void Open() =>
            Factory.Show<MetaTasksPopup>(!byItself, popup =>
                popup.Initialize(BoardEntity.User.Coin, BoardEntity, BoardEntity.Meta, MetaData, setToMax)
            );
    }

    /// <summary>With <paramref name="pendingAnimation"/> something follows that keeps the input and the other popups waiting.</summary>
    public static void DismissMetaTask(bool pendingAnimation, bool playCloseSound, bool fromMetaTaskItem)
    {
        if (!IsPopupActive<MetaTasksPopup>())
            return;
        TryForceDismissPopup<MetaTasksPopup>(new() { PreventAutoPopup = pendingAnimation, PlayButtonSound = playCloseSound });
        EventBus<CanvasEvent.DismissMetaTasksPopup>.Raise(new(false, pendingAnimation, playCloseSound, fromMetaTaskItem));
    }

    /// <summary>The next character knocks, or is fetched first if she did not come with the game.</summary>
    public static void ShowNewCharacterOrDownloadPopup()
    {
        if (Board?.IsEventBoard != false)
            return;
        TryForceDismissPopup<DownloadCharPopup>();
        var level = BoardEntity.Meta.MetaLevel + 1;
        if (MetaData.GetMetaCharacter(level) is not { } next)
            ShowNow(() => Factory.Show<MoreCharactersPopup>(true));
        else if (AddressableDownloader.IsValidToOpenCharacter(level))
            ShowNow(() => Factory.Show<NewCharacterPopup>(true, popup => popup.Initialize(next)));
        else
            ShowDownloadCharacter(level, isVisit: false);
    }

    /// <param name="isVisit">After the download the visit begins at once.</param>
    public static void ShowDownloadCharacter(int level, bool isVisit) =>
        ShowNow(() => Factory.Show<DownloadCharPopup>(true, popup => popup.Initialize(level, isVisit)));

    public static void ShowMetaVisit(BoardEntity boardEntity) =>
        ShowNow(() =>
            Factory.Show<CharacterScreenController>(true, popup => popup.Initialize(MasterController.Instance.MainBoardData, boardEntity))
        );

    public static void ShowAvatar(BoardEntity boardEntity, BoardData boardData) =>
        ShowNow(() => Factory.Show<AvatarPopup>(true, popup => popup.Initialize(boardEntity, MetaData)));

    public static void ShowChangeNamePopup(LeaderboardController leaderboardController) =>
        ShowNow(() => Factory.Show<ChangeNamePopup>(false, popup => popup.Initialize(leaderboardController)));
}
