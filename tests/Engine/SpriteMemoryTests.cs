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
        Sprite.RemoveFromCache([.. Items.Select(item => $"{Packs.ArtPrefix}{item}.svg")]);
        var first = Sprite.Get(Items[0]).GetImage(Fine).EncodePng();
        foreach (var last in new[] { "coin", "gem" })
        {
            foreach (var item in Items)
                Sprite.Get(item).GetImage(Fine);
            Assert.InRange(Sprite.TotalCachedBytes, 48 << 20, long.MaxValue);
            Bench.RunFor(50);
            var shown = Sprite.Get(Items[1]).GetImage(Fine);
            Bench.RunFor(11);
            Sprite.Get(last).GetImage(Fine);
            Assert.True(ReferenceEquals(shown, Sprite.Get(Items[1]).GetImage(Fine)));
            Assert.InRange(Sprite.TotalCachedBytes, 0, 48 << 20);
            Assert.Equal(first, Sprite.Get(Items[0]).GetImage(Fine).EncodePng());
        }
    }
}
