/*
 * Fills the sprite cache with finely drawn items and checks that unused ones are dropped, recently
 * used ones are kept, and dropped ones are drawn identically again.
 */
namespace Tests.EngineTests;

public sealed class PictureMemoryTests : EngineTest
{
    private const float Fine = 10;

    private static readonly string[] Items =
    [
        .. Directory
            .GetFiles(Path.Combine(Assets.ArtFolder, "items"))
            .Order()
            .Take(30)
            .Select(path => $"items/{Path.GetFileNameWithoutExtension(path)}"),
    ];

    [Fact]
    public void What_is_no_longer_shown_makes_room_and_comes_back_as_it_was()
    {
        // Another test may have made them finer.
        Sprite.Forget([.. Items.Select(item => $"{Packs.ArtPrefix}{item}.svg")]);
        var first = Sprite.Get(Items[0]).Image(Fine).ToPng();
        foreach (var last in new[] { "coin", "gem" })
        {
            foreach (var item in Items)
                Sprite.Get(item).Image(Fine);
            Assert.InRange(Sprite.BytesInUse, 48 << 20, long.MaxValue);
            Bench.Step(50);
            // Using this item again after 50 steps leaves it idle for just 11 when the next
            // picture is requested, while the others have been idle for 61. It has to survive as
            // the same object while memory falls to 48 MiB or less.
            var shown = Sprite.Get(Items[1]).Image(Fine);
            Bench.Step(11);
            Sprite.Get(last).Image(Fine);
            Assert.True(ReferenceEquals(shown, Sprite.Get(Items[1]).Image(Fine)));
            Assert.InRange(Sprite.BytesInUse, 0, 48 << 20);
            Assert.Equal(first, Sprite.Get(Items[0]).Image(Fine).ToPng());
        }
    }
}
