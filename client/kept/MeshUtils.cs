namespace Tidewarden.Client;

/// <summary>Materials and layers of what stands in the 3D scene.</summary>
public static class MeshUtils
{
    extension(Utils)
    {
        /// <summary>The renderer's own copy: a change shows on nothing else.</summary>
        public static Material GetMaterial(MeshRenderer renderer) => renderer.Material;

        public static Material GetSharedMaterial(MeshRenderer renderer) => renderer.SharedMaterial;

        public static Material[] GetSharedMaterials(MeshRenderer renderer) => [renderer.SharedMaterial];

        /// <summary>Draws with another surface what has <paramref name="replaced"/>, on the node and its active children.</summary>
        public static void SetMeshShader(Node node, Surface surface, Surface replaced)
        {
            foreach (MeshRenderer renderer in node.AllActiveBelow<MeshRenderer>())
                if (renderer.SharedMaterial.Surface == replaced)
                    renderer.SharedMaterial = renderer.SharedMaterial.Copy(surface);
        }

        /// <summary>The node itself and those of its active meshes; effects and texts below it keep their layers.</summary>
        public static void SetMeshLayer(Node node, string layerName)
        {
            node.Layer = Layers.Of(layerName);
            foreach (MeshRenderer renderer in node.AllActiveBelow<MeshRenderer>()) renderer.Node.Layer = node.Layer;
        }
    }
}
