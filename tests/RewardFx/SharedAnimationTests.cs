/*
 * Compares the shared animation presets before and after items fly and a popup opens, to prove
 * that playing an animation does not write to its preset.
 */
using Tests.TasksTests;

namespace Tests.RewardFxTests;

public sealed class SharedAnimationTests
{
    /// <summary>All items fly with the same animation from the content, although their distances differ. The same holds for popups.</summary>
    [Fact]
    public void FlyingItemsAndOpeningPopupsDoNotChangeTheAnimationsOfTheContent()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        // The presets are kept as text, because references would show a change on both sides of
        // the comparison.
        string animations = DescribeAnimations();

        var spawner = game.Board.Items.First(item => item.IsSpawner());
        int itemCount = game.Board.Items.Count();
        game.TapNode(spawner.Node);
        game.TapNode(spawner.Node);
        game.RunFor(1);
        // Proves that the taps really made items, without which nothing would have flown.
        Assert.NotEqual(itemCount, game.Board.Items.Count());
        game.CompleteTask(game.TaskCards[0]);
        PopupManager.Open<CalendarPopup>(popup => popup.Initialize());
        game.RunFor(1);

        Assert.Equal(animations, DescribeAnimations());

        static string DescribeAnimations() => JsonUtils.SerializeWithRetries(AnimationPresetLibrary.PresetsByName);
    }
}
