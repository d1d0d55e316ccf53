namespace RibbonRoom;

/// <summary>Introduces the next character. Its button lets her move in.</summary>
public sealed class NewCharacterPopup : BasePopup
{
    public Label NameText = null!,
        StoryText = null!;
    public Picture Background = null!;
    public Figure CharacterFigure = null!;

    private List<string> _introTextKeys = [];

    /// <summary>True if the next character has already introduced herself in this play session, or if her content was missing.</summary>
    public static bool WasSeenInPlaySession => PopupManager.AutoPopupRules.WasPopupSeen(GetPopupKey(NextCharacterLevel));

    private static int NextCharacterLevel => CurrentGame.Player!.Meta.MetaLevel + 1;

    public override string GetNameForAnalytics() => "newcharacter";

    /// <summary>Opens the popup for the next character, or the download popup if her content is missing.</summary>
    public static void Open()
    {
        if (CurrentGame.IsEventBoardScreenSelected)
            return;
        PopupManager.RemoveFromQueue<NewCharacterPopup>();
        PopupManager.Close<DownloadContentPopup>();
        var level = NextCharacterLevel;
        PopupManager.AutoPopupRules.TryMarkPopupSeen(GetPopupKey(level));
        var character = CurrentGame.MainBoardData.MakeoverData.FindCharacter(level);
        if (character == null)
            PopupManager.Open<AllCharactersFinishedPopup>();
        else if (CharacterContent.IsAvailable(level))
            PopupManager.Open<NewCharacterPopup>(popup => popup.Initialize(character));
        else
            PopupManager.Open<DownloadContentPopup>(popup => popup.Initialize(level, isVisitingCharacter: false));
    }

    public void Initialize(CharacterProfile character)
    {
        NameText.Text = character.GetCharacterName();
        StoryText.Text = character.GetStoryText();
        _introTextKeys = character.IntroTextKeys;
        Background.Color = character.CardColor;
        character.AppearanceBeforeMakeover.ShowOnFigure(CharacterFigure);
        CharacterFigure.IsFrozen = false;
        CharacterFigure.GetPlayback()!.IsLooping = true;
    }

    public void OnUnlockClicked() => EventBus<HomeScreenEvents.UnlockCharacterClicked>.Raise(new(_introTextKeys));

    private static object GetPopupKey(int characterLevel) => (typeof(NewCharacterPopup), characterLevel);
}

/// <summary>Tells the player that all characters are finished.</summary>
public sealed class AllCharactersFinishedPopup : BasePopup
{
    public override string GetNameForAnalytics() => "morecharacters";

    public void OnContinueClicked() => OnCloseClicked();
}
