namespace Tidewarden.UnitTests;

/// <summary>Base of tests that need the game's fonts and styles, a canvas, and a finger.</summary>
public abstract class InterfaceTest : WorldTest
{
    protected InterfaceTest()
    {
        Archives.OpenPacked("assets/common");
        Root = new Node("Canvas");
        Root.Add<Canvas>();
    }

    protected Node Root { get; }

    /// <summary>Makes a template with these attributes and this content in the middle of the canvas.</summary>
    protected Node Make(string attributes, string content)
    {
        Node node = Template.Parse("Test", $"<template {attributes}>{content}</template>", Archives.Source).Instantiate(Root);
        World.Step();
        return node;
    }

    protected static void Finger(Vector2 position, bool held = true)
    {
        Input.FeedPointer(position, held);
        World.Step();
    }

    protected static void Tap(Vector2 position)
    {
        Finger(position);
        Finger(position, held: false);
    }

    protected static void Drag(Vector2 from, Vector2 by, bool release = true)
    {
        for (int i = 0; i <= 5; i++) Finger(from + by * i / 5);
        if (release) Finger(from + by, held: false);
    }
}
