/*
 * Fills the screen with endless movement as a heavy load for frame measurements: 100 moving and
 * turning pictures, 20 particle effects and the energy popup. Nothing here removes the layer
 * again, so whatever is measured in the same game afterwards includes it.
 */
namespace Workbench;

internal sealed partial class Benchmark
{
    private static void FillScreenWithAnimations()
    {
        var layer = new Node("Crowd").AddComponent<ScreenSpaceRoot>().Node;
        layer.AddComponent<Sorting>().SetLayerAndOrder(SortingLayer.BoardInfo, 0);
        AddMovingPictures(layer);
        AddLoopingEffects(layer);
        EnergyPopup.Open();
    }

    private static void AddMovingPictures(Node layer)
    {
        for (var i = 0; i < 100; i++)
        {
            var piece = new Node("Piece", layer) { Size = new Vector2(110), Position = GetRandomPosition() };
            piece.AddComponent<Picture>().Sprite = Sprite.Get($"items/11_{i % 9 + 1}");
            // Endless loops keep the load alike however long the measurement takes.
            piece.MoveLocal(GetRandomPosition(), 1).SetLoops(-1, yoyo: true);
            piece.RotateTo(360, 2).SetLoops(-1);
        }
    }

    private static void AddLoopingEffects(Node layer)
    {
        for (var i = 0; i < 20; i++)
        {
            var effect = ViewFactory.Create("CollectSparks", layer);
            effect.Position = GetRandomPosition();
            // Looping keeps the effects from running out during the measurement.
            foreach (var particles in effect.GetComponentsInChildren<Particles>())
                particles.Loop = true;
        }
    }

    private static Vector2 GetRandomPosition() => new(Rng.PickInRangeForVisualEffect(-500, 500), Rng.PickInRangeForVisualEffect(-900, 400));
}
