/*
 * Turns step ids into step objects and gives their code short ways to the save, the board and its
 * items. CreateAllSteps goes through the configs in file order, and CreateStep asks one group
 * after another until one knows the id. The look-ups read the current game at each access, so a
 * step created once keeps working when another board is shown.
 */
using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

/// <summary>Defines all tutorial steps.</summary>
public static partial class TutorialStepFactory
{
    public static readonly ItemInfo TutorialChest = new(ItemSetIDs.WelcomeChest, 1);

    public static bool UsesVariantItemSets => CurrentGame.MainBoardData.ItemSetsConfig.UseVariantItemDictionary;

    private static PlayerSave PlayerSave => CurrentGame.Player!;
    private static BoardController Board => CurrentGame.ShownBoard!;
    private static BoardScreenView BoardScreen => BoardSceneController.Instance!.BoardScreenView;
    private static BoardTopBar TopBar => BoardScreen.TopBarProvider.BoardTopBar;

    /// <summary>Creates the steps that are both listed in the content and defined here.</summary>
    public static IEnumerable<TutorialStepBase> CreateAllSteps(TutorialController tutorial)
    {
        // Runs only while the caller enumerates. A second enumeration loads the configs again and
        // builds new step objects.
        foreach (var config in TutorialStepConfig.LoadAllStepConfigs())
        {
            if (CreateStep(config.Index) is not { } step)
                continue;
            // Comes before the yield, so the caller receives each step with its controller and
            // config already set.
            step.Initialize(tutorial, config);
            yield return step;
        }
    }

    /// <summary>
    /// The first group that returns a step wins, and later ones are not asked, so the order matters
    /// if two know the same id. Null means that nobody does.
    /// </summary>
    public static TutorialStepBase? CreateStep(TutorialStepId stepId) =>
        CreateIntroStep(stepId)
        ?? CreateStepOfFirstPlayerLevels(stepId)
        ?? CreateBoardBasicsStep(stepId)
        ?? CreateBoosterStep(stepId)
        ?? CreateItemBoxStep(stepId)
        ?? CreateChestStep(stepId)
        ?? CreateSewingMachineStep(stepId)
        ?? CreateVendingMachineStep(stepId)
        ?? CreateHomeScreenOrPopupStep(stepId)
        ?? CreateFeatureStep(stepId)
        ?? FeatureList.AllFeatures.Select(feature => feature.CreateTutorialStep(stepId)).FirstOrDefault(step => step != null);

    private static bool IsStepCompleted(TutorialStepId step) => PlayerSave.IsTutorialStepCompleted(step);

    private static ItemController? FindUsableItem(int itemSetId, int level) => TutorialStepBase.FindUsableItem(new(itemSetId, level));

    /// <summary>Returns two equal items. The second may still be in jelly.</summary>
    private static (ItemController?, ItemController?) FindPairToMerge(ItemInfo kind)
    {
        var source = TutorialStepBase.FindUsableItem(kind);
        if (source == null)
            return (null, null);
        // The source matches its own set and level, so it must be excluded. With one free item and
        // an equal one in a box, the result is the free item and null, so callers must check both.
        var partner = Board.Items.FirstOrDefault(item =>
            item != source && source.Entity.HasSameLevelAndSet(item.Entity) && item.Entity is { IsBoxed: false, IsBubbled: false }
        );
        return (source, partner);
    }
}
