namespace RibbonRoom;

/// <summary>What the player sees and does, as far as rules depend on it.</summary>
public interface IPlayerView
{
    /// <summary>The current screen, already from the start of the change to it. Null on the splash screens.</summary>
    ScreenType? Screen { get; }

    bool IsAnyPopupActive { get; }

    /// <summary>The board of the loaded scene, or null on the splash screens. The home screen may cover it.</summary>
    IShownBoard? Board { get; }

    /// <summary>True if the player can buy something for money.</summary>
    bool CanTakePayments { get; }

    /// <summary>True if the tutorial step exists and is not completed, even if the player has closed its topic twice.</summary>
    bool IsTutorialStepPending(TutorialStepId step);

    /// <summary>The time at which the player last pressed the pointer.</summary>
    long? LastPressStartedAtMs { get; }
}

/// <summary>The main board or an event board that is loaded.</summary>
public interface IShownBoard
{
    PlayerSave PlayerSave { get; }

    /// <summary>The save of the board week; null on the main board.</summary>
    BoardWeekEntity? EventEntity { get; }

    BoardData BoardData { get; }

    bool IsEventBoard { get; }

    /// <summary>Removes the items from the screen and from the save.</summary>
    void RemoveItemsOfSet(int itemSetId);
}
