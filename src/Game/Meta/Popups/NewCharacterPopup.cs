namespace RibbonRoom;

/// <summary>Introduces the next character; its button brings her home.</summary>
public sealed class NewCharacterPopup : BasePopup
{
    public Label NameText = null!,
        StoryText = null!;
    public Picture Background = null!;
    public Figure Profile = null!;

    private List<string> _introText = [];

    public override string GetName() => "newcharacter";

    /// <summary>The next character knocks, or is fetched first if she did not come with the game.</summary>
    public static void Open()
    {
        if (CurrentGame.IsEventScreen)
            return;
        PopupManager.Forget<NewCharacterPopup>();
        PopupManager.Close<DownloadCharPopup>();
        var level = CurrentGame.Player!.Meta.MetaLevel + 1;
        if (CurrentGame.MainBoard.MetaData.GetMetaCharacter(level) is not { } next)
            PopupManager.Open<MoreCharactersPopup>();
        else if (ContentDownloader.IsValidToOpenCharacter(level))
            PopupManager.Open<NewCharacterPopup>(popup => popup.Initialize(next));
        else
            PopupManager.Open<DownloadCharPopup>(popup => popup.Initialize(level, isVisit: false));
    }

    public void Initialize(MetaVisitData character)
    {
        (NameText.Text, StoryText.Text, _introText) = (character.GetName(), character.GetStoryText(), character.IntroText);
        Background.Color = character.MetaCollectionBackground;
        character.MetaCollectionUncompleteCharacterProfile.ShowOn(Profile);
        Profile.Frozen = false;
        Profile.Current()!.Loop = true;
    }

    public void UnlockClicked() => EventBus<MetaEvent.UnlockCharacterClicked>.Raise(new(_introText));
}

/// <summary>Tells the player that the last character is done.</summary>
public sealed class MoreCharactersPopup : BasePopup
{
    public override string GetName() => "morecharacters";

    public void ContinueClicked() => ClosePopupClick();
}
